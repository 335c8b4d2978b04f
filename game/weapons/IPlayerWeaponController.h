#pragma once
#include "game/player/IGamePlayerController.h"

namespace game {

struct ShootInfo;
struct IWeaponController;
class AnimationSyncController;
struct IPlayerWeaponController {
  virtual ~IPlayerWeaponController() = default;
  virtual Ref<IGamePlayerController> PlayerController() const = 0;
  virtual Ref<game::AnimationSyncController> AnimationSyncController() const = 0;
  virtual Ref<IWeaponController> CurrentWeapon() const = 0;  // none until the first one is there
  virtual void SendShootInfo(const ShootInfo&) = 0;
  Event<IWeaponController&> RemoteWeaponChanged;  // on the copies of others
};

}  // namespace game
