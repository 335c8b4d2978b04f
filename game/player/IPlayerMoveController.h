#pragma once
#include "engine/core/Event.h"
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace engine {
class CharacterController;
}

namespace game {

struct PlayerContainer;
class TackleController;

enum class PlayerPhysicalState { Stand, Move, Fall };

struct IPlayerMoveController {
  virtual ~IPlayerMoveController() = default;
  virtual Ref<engine::CharacterController> CharacterController() const = 0;
  virtual Ref<game::TackleController> TackleController() const = 0;
  virtual const PlayerContainer& Preset() const = 0;

  virtual PlayerPhysicalState StatePlayerPhysical() const = 0;
  virtual Vec3 Velocity() const = 0;           // metres a second
  virtual Vec3 LocalVelocity() const = 0;      // seen from the camera
  virtual Vec3 TransformVelocity() const = 0;  // way of the last frame
  virtual Vec3 MoveDirection() const = 0;
  virtual bool LocallyDead() const = 0;  // lies already, before its owner has said so

  virtual void StartDash(float speed) = 0;
  virtual void TryAnimateHit() = 0;
  virtual void FakeDeath() = 0;
  virtual void OnLocalPlayerDeathStateChanged(bool dead, bool forced) = 0;

  Event<game::PlayerPhysicalState> PlayerPhysicalStateChanged;
  Event<float> StartSprint;  // in so many seconds
  Event<> EndSprint;
};

// What is carried between the copies of a moving character.
struct IMoveSync {
  virtual ~IMoveSync() = default;
  virtual bool Grounded() const = 0;
  virtual float TargetSpeedSide() const = 0;
  virtual void SetTargetSpeedSide(float) = 0;
  virtual float TargetSpeedStraight() const = 0;
  virtual void SetTargetSpeedStraight(float) = 0;
  virtual float HeightOffset() const = 0;  // metres that a crouching body has sunk
};

}  // namespace game
