#pragma once
#include <memory>
#include <string>

#include "engine/core/Routine.h"
#include "game/data/Config.h"
#include "game/foundation/tools/TaskQueue.h"
#include "game/startup/web/WebRequest.h"

namespace game {

struct HttpRequestSettings {
  bool isPost = false;  // a form: who asks, and `fields`
  Headers fields = {};
  int version = -1;  // from 0 on: kept in the cache under this version
};

// A request to an address of the configuration, sent again after each of its delays until it succeeds.
class HttpRequest : public Tracked, public ITask<HttpRequest> {
 public:
  explicit HttpRequest(UrlType url, HttpRequestSettings settings = {});
  ~HttpRequest() override { Stop(); }
  void Start() override;
  void Stop() override;

  // Once it is complete.
  const std::string& ResponseBody() const { return m_request->Bytes(); }
  Headers ResponseHeaders() const { return m_request->ResponseHeaders(); }
  // After the last attempt always Timeout, whatever the reason.
  LoaderErrorCode ErrorCode() const { return m_errorCode; }

 private:
  Routine Run();
  bool Send();

  UrlType m_url;
  HttpRequestSettings m_settings;
  std::unique_ptr<WebRequest> m_request;
  LoaderErrorCode m_errorCode = LoaderErrorCode::None;
  RoutineHandle m_run;
};

}  // namespace game
