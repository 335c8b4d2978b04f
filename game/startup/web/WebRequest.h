#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/Package.h"
#include "engine/core/Event.h"
#include "engine/net/Http.h"
#include "game/foundation/Game.h"

namespace game {

class CacheProvider;

enum class LoaderErrorCode {
  None = 0,
  Unspecified = 1,
  Timeout = 2,
  CrcMismatch = 3,
  InvalidBundle = 4,
  NullBundle = 5,
  WrongJson = 6
};

// A POST if there is a form, a body or a header, else a GET.
struct WebRequestSettings {
  std::optional<Headers> form = {};  // sent as a form: fields by name, in order
  std::string body = {};             // sent as it is, if there is no form
  Headers headers = {};
  int version = -1;                     // from 0 on: the cache answers if it has this version, else it keeps the answer
  std::optional<std::string> md5 = {};  // digest of a content package, "" if it isn't known; none: no package
};

// One request. Start it, then poll it once a frame until it has finished; the last poll raises one of its events.
// Destroying the request gives it up.
class WebRequestBase : public Tracked {
 public:
  WebRequestBase(std::string url, WebRequestSettings settings);
  Event<WebRequestBase&> OnDone, OnError;
  void StartRequest();
  bool Poll();

  const std::string& Url() const { return m_url; }
  float Progress() const { return m_http ? m_http->Progress() : 0; }
  std::string RequestBody() const;

  // Call these only once the request has finished.
  const std::string& Bytes() const { return m_bytes; }
  Headers ResponseHeaders() const { return m_http ? m_http->AnswerHeaders() : Headers(); }
  LoaderErrorCode ErrorCode() const { return m_errorCode; }
  const std::string& ErrorMessage() const { return m_errorMessage; }
  std::shared_ptr<Package> AssetBundle() const { return m_bundle; }

 private:
  bool TakeFromCache();
  void TakeAnswer();
  void OpenBundle();
  void Finish();
  void Fail(LoaderErrorCode code, std::string message);
  bool IsVersioned() const { return m_settings.version >= 0; }

  std::string m_url;
  WebRequestSettings m_settings;
  std::optional<engine::HttpRequest> m_http;
  bool m_isFromCache = false;

  std::string m_bytes, m_errorMessage;
  LoaderErrorCode m_errorCode = LoaderErrorCode::None;
  std::shared_ptr<Package> m_bundle;
};

// What all requests of the game have in common. The configuration names the HTTP client's class.
struct WebRequestFactory {
  [[nodiscard]] static bool Init(std::string_view factoryClass);  // false: there is no such class

  static std::unique_ptr<WebRequestBase> CreateWebRequest(std::string url, WebRequestSettings settings = {});
  static CacheProvider& Cache();
  static void ClearCachedItem(std::string_view url);

  // A request fails after so many seconds without a new byte. A number below 1 changes nothing.
  static void SetTimeouts(int request, int bundleRequest);

  // Whether the game's own HTTP client uses a proxy. Off unless somebody switches it on.
  static bool UseProxy();
  static void SetUseProxy(bool);
  static const std::string& ProxiUrl();  // the configuration's, else the system's
  static void SetProxiUrl(std::string url);
  static std::string GetProxy();  // the system's; empty: none
};

}  // namespace game
