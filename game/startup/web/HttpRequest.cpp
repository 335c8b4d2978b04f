#include "game/startup/web/HttpRequest.h"

#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

struct RequestCount {
  int last = 0;
};
Global<RequestCount> requests;

Headers BaseFields(int requestId) {
  const Config& config = Config::Instance();
  return {{"platform", config.Platform()},
          {"version", config.Version},
          {"lang", config.Lang},
          {"requestId", std::to_string(requestId)}};
}

}  // namespace

HttpRequest::HttpRequest(UrlType url, HttpRequestSettings settings) : m_url(url), m_settings(std::move(settings)) {}

void HttpRequest::Start() {
  Stop();
  m_errorCode = LoaderErrorCode::None;
  const Ref<HttpRequest> self(this);  // it may end inside, when the cache has the answer
  const RoutineHandle run = CoroutineExtention::Run(Run());
  if (self) m_run = run;
}

void HttpRequest::Stop() {
  m_run.Stop();
  m_request.reset();
}

// Each raise is the last thing it does: a listener may end the request.
Routine HttpRequest::Run() {
  const Config& config = Config::Instance();
  for (int attempt = 0;; ++attempt) {
    if (!Send()) break;
    co_await until([this] { return m_request->Poll(); });
    if (m_request->ErrorCode() == LoaderErrorCode::None) {
      Complete.Raise(*this);
      co_return;
    }
    CinderLog::LogWarning("{0}: attempt {1} failed: {2}", m_request->Url(), attempt + 1, m_request->ErrorMessage());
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
  const int requestId = ++requests->last;
  WebRequestSettings settings{.version = m_settings.isPost ? -1 : m_settings.version};
  if (m_settings.isPost) {
    settings.form = BaseFields(requestId);
    settings.form->insert(settings.form->end(), m_settings.fields.begin(), m_settings.fields.end());
  }
  CinderLog::Log("    -> Send ({0})", url);
  m_request = WebRequestFactory::CreateWebRequest(url, std::move(settings));
  m_request->StartRequest();
  return true;
}

}  // namespace game
