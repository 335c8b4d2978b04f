#include "game/startup/web/HttpRequest.h"

#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

struct OfAllRequests {
  int lastId = 0;
  Ref<ResponseHandler> handler;
};
Global<OfAllRequests> all;

Headers BaseFields(int requestId) {
  const Config& config = Config::Instance();
  return {{"platform", config.Platform()},
          {"version", config.Version},
          {"lang", config.Lang},
          {"requestId", std::to_string(requestId)}};
}

}  // namespace

void RequestLoader::Load(std::unique_ptr<WebRequestBase> request) {
  m_request = std::move(request);
  CinderLog::Log("    -> Send ({0})", m_request->Url());
  m_request->StartRequest();
}

bool RequestLoader::Done() {
  const bool isDone = m_request->Poll();
  if (isDone && m_request->ErrorCode() == LoaderErrorCode::None)
    CinderLog::Log("    <- Response ({0}) received", m_request->Url());
  return isDone;
}

bool ResponseHandler::Handle(HttpRequest& request) {
  const bool keepsGoing = !m_innerHandler || m_innerHandler->Handle(request);
  return ProcessAction(request) && keepsGoing;
}

void ResponseHandler::AddHandler(std::unique_ptr<ResponseHandler> handler) {
  if (m_innerHandler) return m_innerHandler->AddHandler(std::move(handler));
  m_innerHandler = std::move(handler);
}

void HttpRequest::SetCommonHandler(Ref<ResponseHandler> handler) { all->handler = handler; }

HttpRequest::HttpRequest(UrlType url, HttpRequestSettings settings) : m_url(url), m_settings(std::move(settings)) {}

void HttpRequest::Start() {
  Stop();
  m_errorCode = LoaderErrorCode::None;
  const Ref<HttpRequest> self(this);  // the cache may answer at once, and a listener to Complete may end this request
  const RoutineHandle run = CoroutineExtention::Run(Run());
  if (self) m_run = run;
}

void HttpRequest::Stop() {
  m_run.Stop();
  m_loader.Close();
}

// Does nothing after it has raised an event: a listener may end the request.
Routine HttpRequest::Run() {
  const Config& config = Config::Instance();
  for (int attempt = 0;; ++attempt) {
    if (!Send()) break;
    co_await until([this] { return m_loader.Done(); });
    const WebRequestBase& request = m_loader.WebRequest();
    if (request.ErrorCode() == LoaderErrorCode::None) {
      const Ref<ResponseHandler> handler = m_handler ? m_handler : all->handler;
      if (!handler || handler->Handle(*this)) Complete.Raise(*this);
      co_return;
    }
    CinderLog::LogWarning("{0}: attempt {1} failed: {2}", request.Url(), attempt + 1, request.ErrorMessage());
    if (attempt >= config.MaxRetries()) break;
    co_await seconds(config.GetRetryDelay(attempt));
  }
  m_errorCode = LoaderErrorCode::Timeout;
  Error.Raise(*this);
}

bool HttpRequest::Send() {
  const std::string url = Config::Instance().GetUrl(m_url);
  if (url.empty()) {
    CinderLog::LogWarning("There is no address for a request");
    return false;
  }
  const int requestId = ++all->lastId;
  WebRequestSettings settings{.version = m_settings.isPost ? -1 : m_settings.version};
  if (m_settings.isPost) {
    settings.form = BaseFields(requestId);
    settings.form->insert(settings.form->end(), m_settings.fields.begin(), m_settings.fields.end());
  }
  m_loader.Load(WebRequestFactory::CreateWebRequest(url, std::move(settings)));
  return true;
}

}  // namespace game
