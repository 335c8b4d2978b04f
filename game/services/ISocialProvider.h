#pragma once
#include <string>

#include "engine/core/Event.h"
#include "game/services/ISocialManager.h"

namespace game {

// The sign-in of one social platform.
struct ISocialProvider {
  virtual ~ISocialProvider() = default;
  virtual bool IsLoggedIn() const = 0;
  virtual std::string UserId() const = 0;
  virtual void Init(Delegate<> onInitialized) = 0;
  virtual void Login(Delegate<> onLogin) = 0;  // onLogin comes when the attempt has ended, whatever came of it
  virtual void Logout(Delegate<> onLogout) = 0;
  virtual void Uninit() = 0;
};

}  // namespace game
