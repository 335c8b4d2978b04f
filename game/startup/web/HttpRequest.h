#pragma once
#include <memory>
#include <string>

#include "engine/core/Routine.h"
#include "game/data/Config.h"
#include "game/foundation/tools/TaskQueue.h"
#include "game/startup/web/WebRequest.h"

namespace game {

class HttpRequest;

struct HttpRequestSettings {
  bool isPost = false;  // sends a form: who asks, and `fields`
  Headers fields = {};
  int version = -1;  // from 0 on: kept in the cache under this version
};

// One attempt at a request.
class RequestLoader {
 public:
  void Load(std::unique_ptr<WebRequestBase> request);
  bool Done();  // polls the attempt
  void Close() { m_request.reset(); }
  const WebRequestBase& WebRequest() const { return *m_request; }

 private:
  std::unique_ptr<WebRequestBase> m_request;
};

// Works on an answer before its request is complete. Handlers that were added to it come first.
class ResponseHandler : public Tracked {
 public:
  // False: the request ends without telling anybody.
  bool Handle(HttpRequest& request);
  void AddHandler(std::unique_ptr<ResponseHandler> handler);

 protected:
  virtual bool ProcessAction(HttpRequest& request) = 0;

 private:
  std::unique_ptr<ResponseHandler> m_innerHandler;
};

// A request to an address of the configuration, sent again after each of its delays until it succeeds.
class HttpRequest : public Tracked, public ITask<HttpRequest> {
 public:
  explicit HttpRequest(UrlType url, HttpRequestSettings settings = {});
  ~HttpRequest() override { Stop(); }
  void Start() override;
  void Stop() override;
  void SetHandler(Ref<ResponseHandler> handler) { m_handler = handler; }
  static void SetCommonHandler(Ref<ResponseHandler> handler);  // for all requests that have none of their own

  // Only once the request is complete.
  const std::string& ResponseBody() const { return m_loader.WebRequest().Bytes(); }
  Headers ResponseHeaders() const { return m_loader.WebRequest().ResponseHeaders(); }
  // After the last attempt always Timeout, whatever the reason.
  LoaderErrorCode ErrorCode() const { return m_errorCode; }

 private:
  Routine Run();
  bool Send();

  UrlType m_url;
  HttpRequestSettings m_settings;
  Ref<ResponseHandler> m_handler;
  RequestLoader m_loader;
  LoaderErrorCode m_errorCode = LoaderErrorCode::None;
  RoutineHandle m_run;
};

}  // namespace game
