#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// The platform with which the player is signed in. Stored and sent by name.
enum class SocialPlatform : int { None, DeviceId, Facebook, GameCenter, Google };

struct ISocialManager {
  virtual ~ISocialManager() = default;
  virtual std::vector<SocialPlatform> Platforms() const = 0;
  virtual void Init() = 0;
  virtual void Uninit() = 0;
  virtual bool IsLoggedIn(SocialPlatform) const = 0;
  virtual void Login(SocialPlatform) = 0;
  virtual void Logout(SocialPlatform) = 0;
  virtual std::optional<std::string> UserId(SocialPlatform) const = 0;  // none: not logged in
  Event<> Initialized;
  Event<SocialPlatform> LoggedIn;  // an attempt to log in has ended; IsLoggedIn tells how
  Event<SocialPlatform> LoggedOut;
};

}  // namespace game
