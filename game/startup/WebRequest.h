#pragma once
#include <memory>
#include <string>
#include <string_view>
#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

enum class LoaderErrorCode { None, Unspecified, Timeout, CrcMismatch, InvalidBundle, NullBundle, WrongJson };

// A request on its way. Raises one of its events once; its end gives it up.
class WebRequestBase {
 public:
  virtual ~WebRequestBase() = default;
  virtual void StartRequest() = 0;
  Event<WebRequestBase&> OnDone, OnError;

  virtual const std::string& Url() const = 0;
  virtual float Progress() const = 0;  // 0..1
  virtual const std::string& Bytes() const = 0;
  virtual LoaderErrorCode ErrorCode() const = 0;
  virtual const std::string& ErrorMessage() const = 0;
};

// Makes requests with the back-end that the configuration names. Not started yet.
class WebRequestFactory {
 public:
  static WebRequestFactory& Instance();
  virtual ~WebRequestFactory() = default;
  virtual std::unique_ptr<WebRequestBase> CreateWebRequest(std::string url) = 0;
  virtual std::unique_ptr<WebRequestBase> CreateWebRequest(std::string url, int version) = 0;  // cached, if it can
  virtual std::unique_ptr<WebRequestBase> CreateBundleRequest(std::string url, std::string md5) = 0;
  void ClearCachedItem(std::string_view url);
};

}  // namespace game
