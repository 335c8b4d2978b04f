#pragma once
#include "game/player/IGamePlayerController.h"
namespace game {
struct ShootInfo;
class AnimationSyncController;
struct IPlayerWeaponController {
  virtual ~IPlayerWeaponController() = default;
  virtual Ref<IGamePlayerController> PlayerController() const = 0;
  virtual Ref<game::AnimationSyncController> AnimationSyncController() const = 0;
  virtual void SendShootInfo(const ShootInfo&) = 0;
};
}  // namespace game
