#pragma once
#include <memory>
#include <string>

#include "engine/assets/Record.h"
#include "engine/core/Routine.h"
#include "game/data/Config.h"
#include "game/foundation/tools/TaskQueue.h"
#include "game/startup/web/WebRequest.h"

namespace game {

class HttpRequest;

struct HttpRequestSettings {
  bool isPost = false;  // sends a form: the client's version and language, and `fields`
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

// An attempt whose answer must be a T, written as JSON.
template <class T> class JsonLoader : public RequestLoader {
 public:
  bool Done() {
    if (!RequestLoader::Done()) return false;
    m_data = {};
    m_errorCode = WebRequest().ErrorCode();
    if (m_errorCode == LoaderErrorCode::None && !ReadJson(WebRequest().Bytes(), m_data))
      m_errorCode = LoaderErrorCode::WrongJson;
    return true;
  }
  // Call these only once it is done.
  const T& Data() const { return m_data; }
  LoaderErrorCode ErrorCode() const { return m_errorCode; }  // WrongJson: the answer is no T, and the log says why

 private:
  T m_data{};
  LoaderErrorCode m_errorCode = LoaderErrorCode::None;
};

// Gets the answer to a request before the request raises Complete. Handlers that were added to this one get it first.
class ResponseHandler : public Tracked {
 public:
  // False: the request ends, and raises neither Complete nor Error.
  bool Handle(HttpRequest& request);
  void AddHandler(std::unique_ptr<ResponseHandler> handler);

 protected:
  virtual bool ProcessAction(HttpRequest& request) = 0;

 private:
  std::unique_ptr<ResponseHandler> m_innerHandler;
};

// A request to an address of the configuration, which also sets the number and the delays of new attempts.
class HttpRequest : public Tracked, public ITask<HttpRequest> {
 public:
  explicit HttpRequest(UrlType url, HttpRequestSettings settings = {});
  ~HttpRequest() override { Stop(); }
  void Start() override;
  void Stop() override;
  void SetHandler(Ref<ResponseHandler> handler) { m_handler = handler; }
  static void SetCommonHandler(Ref<ResponseHandler> handler);  // for all requests that have none of their own

  // Call these only once the request is complete.
  const std::string& ResponseBody() const { return m_loader.WebRequest().Bytes(); }
  Headers ResponseHeaders() const { return m_loader.WebRequest().ResponseHeaders(); }
  // Timeout if the request has failed, for whatever reason; else None.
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
