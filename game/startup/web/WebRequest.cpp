#include "game/startup/web/WebRequest.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "game/startup/web/CacheProvider.h"

namespace game {
namespace {

using Refusal = std::optional<std::string>;  // none: the answer is a success

// One of the HTTP clients. They differ in what they take for a refusal, and in their patience.
struct Backend {
  std::string_view factoryClass;
  bool hasOwnTimeouts;
  Refusal (*refusal)(const engine::HttpRequest&);
  LoaderErrorCode badBundle;
};

Refusal PageUnlessOk(const engine::HttpRequest& http) {
  return http.Status() == 200 || http.Status() == 201 ? Refusal() : http.Body();
}
Refusal StatusIfBad(const engine::HttpRequest& http) { return http.Error().empty() ? Refusal() : http.Error(); }

constexpr Backend Backends[] = {
    {"Cinderholt.Network.WebRequestBridge.HttpClientBackend.WebRequestFactory", true, PageUnlessOk,
     LoaderErrorCode::InvalidBundle},
    {"Cinderholt.Network.WebRequestBridge.EngineBackend.WebRequestFactory", false, StatusIfBad,
     LoaderErrorCode::NullBundle},
};

constexpr int UsualTimeout = 30, UsualBundleTimeout = 90;

struct Bridge {
  const Backend* backend = nullptr;
  std::optional<CacheProvider> cache;
  int timeout = UsualTimeout, bundleTimeout = UsualBundleTimeout;
  std::string proxyUrl;
  bool useProxy = false;
};
Global<Bridge> bridge;

const Backend& CurrentBackend() {
  if (!bridge->backend) throw std::logic_error("Web Request factory doesnt initialized");
  return *bridge->backend;
}

float Patience(bool isBundle) {
  if (!CurrentBackend().hasOwnTimeouts) return UsualTimeout;
  return static_cast<float>(isBundle ? bridge->bundleTimeout : bridge->timeout);
}

}  // namespace

WebRequestBase::WebRequestBase(std::string url, WebRequestSettings settings)
    : m_url(std::move(url)), m_settings(std::move(settings)) {}

std::string WebRequestBase::RequestBody() const {
  return m_settings.form ? FormBody(*m_settings.form) : m_settings.body;
}

void WebRequestBase::StartRequest() {
  m_isFromCache = IsVersioned() && TakeFromCache();
  if (m_isFromCache) return;
  const bool isPost = m_settings.form || !m_settings.body.empty() || !m_settings.headers.empty();
  HttpSettings http{.method = isPost ? "POST" : "GET",
                    .body = RequestBody(),
                    .headers = m_settings.headers,
                    .proxy = CurrentBackend().hasOwnTimeouts && bridge->useProxy ? bridge->proxyUrl : "",
                    .patience = Patience(m_settings.md5.has_value())};
  if (m_settings.form) http.headers.emplace_back("Content-Type", "application/x-www-form-urlencoded");
  m_http.emplace(m_url, std::move(http));
}

bool WebRequestBase::TakeFromCache() {
  std::optional<std::string> kept = bridge->cache->GetBytes(CacheName(m_url), m_settings.version);
  if (!kept) return false;
  if (m_settings.md5 && !HasMd5(*kept, *m_settings.md5)) {
    WebRequestFactory::ClearCachedItem(m_url);
    return false;
  }
  m_bytes = std::move(*kept);
  return true;
}

bool WebRequestBase::Poll() {
  if (!m_isFromCache) {
    if (!m_http) return true;
    if (!m_http->IsDone()) return false;
    TakeAnswer();
  }
  if (m_settings.md5 && m_errorCode == LoaderErrorCode::None) OpenBundle();
  Finish();
  return true;
}

void WebRequestBase::TakeAnswer() {
  using enum engine::HttpRequest::Fault;
  m_bytes = m_http->Body();
  if (m_http->Failed() != None) {
    Fail(m_http->Failed() == Timeout ? LoaderErrorCode::Timeout : LoaderErrorCode::Unspecified, m_http->Error());
  } else if (const Refusal refusal = CurrentBackend().refusal(*m_http)) {
    Fail(LoaderErrorCode::Unspecified, *refusal);
  } else if (m_settings.md5 && !m_settings.md5->empty() && !HasMd5(m_bytes, *m_settings.md5)) {
    Fail(LoaderErrorCode::CrcMismatch, "CRC Mismatch");
  }
}

void WebRequestBase::OpenBundle() {
  m_bundle = Package::FromMemory(m_bytes);
  if (m_bundle) return;
  if (m_isFromCache) WebRequestFactory::ClearCachedItem(m_url);
  Fail(CurrentBackend().badBundle, "Bundle is null");
}

// Must be the last thing that a request does, since a listener may destroy the request.
void WebRequestBase::Finish() {
  if (m_errorCode != LoaderErrorCode::None) return OnError.Raise(*this);
  if (IsVersioned() && !m_isFromCache && !m_bytes.empty()) {
    bridge->cache->SetBytes(CacheName(m_url), m_settings.version, m_bytes);
  }
  OnDone.Raise(*this);
}

void WebRequestBase::Fail(LoaderErrorCode code, std::string message) {
  m_errorCode = code;
  m_errorMessage = std::move(message);
}

bool WebRequestFactory::Init(std::string_view factoryClass) {
  const auto backend = std::ranges::find(Backends, factoryClass, &Backend::factoryClass);
  if (backend == std::end(Backends)) return false;
  bridge->backend = backend;
  bridge->cache.emplace();
  return true;
}

std::unique_ptr<WebRequestBase> WebRequestFactory::CreateWebRequest(std::string url, WebRequestSettings settings) {
  CurrentBackend();
  return std::make_unique<WebRequestBase>(std::move(url), std::move(settings));
}

CacheProvider& WebRequestFactory::Cache() {
  CurrentBackend();
  return *bridge->cache;
}

void WebRequestFactory::ClearCachedItem(std::string_view url) { Cache().ClearCache(CacheName(url)); }

void WebRequestFactory::SetTimeouts(int request, int bundleRequest) {
  if (request > 0) bridge->timeout = request;
  if (bundleRequest > 0) bridge->bundleTimeout = bundleRequest;
}

bool WebRequestFactory::UseProxy() { return bridge->useProxy && !bridge->proxyUrl.empty(); }

void WebRequestFactory::SetUseProxy(bool on) { bridge->useProxy = on && !ProxiUrl().empty(); }

const std::string& WebRequestFactory::ProxiUrl() {
  if (bridge->proxyUrl.empty()) bridge->proxyUrl = GetProxy();
  return bridge->proxyUrl;
}

void WebRequestFactory::SetProxiUrl(std::string url) { bridge->proxyUrl = std::move(url); }

std::string WebRequestFactory::GetProxy() {
  const char* proxy = std::getenv("http_proxy");
  return proxy ? proxy : "";
}

}  // namespace game
