#pragma once
#include "game/abilities/ActiveAbilityController.h"
#include "game/presentation/AnimatorEvents.h"

namespace game {

class ThrowableObject;
struct ThrownAbility;

// Base of abilities that are thrown. The hand is ready while the button is held, and throws as it is released.
class ThrowingAbilityController : public ActiveAbilityController {
 public:
  void Init(IGamePlayerController& owner) override;
  void Reset() override;

  static void Fields(auto&& field) {
    ActiveAbilityController::Fields(field);
    field(Names<&ThrowingAbilityController::m_projectileSpawn, &ThrowingAbilityController::animationEventsController>);
  }

 protected:
  bool StartApply() override;
  void EndApply() override;
  void OnUpdate() override;
  void EndApplyHandler() override;
  bool IsOut() const override { return m_phase == Phase::Gone; }

  // Called as the hand opens. By default it throws a ThrownAbility's object.
  virtual void Throw();
  virtual void PerformThrow(ThrowableObject& thrown, Vec3 force);
  virtual float TimeToAttack() const;  // seconds from the throw until the player's gun is back

 private:
  // Held, Released: what the button is; Thrown: the arm swings; Gone: the hand is empty.
  enum class Phase { Idle, Held, Released, Thrown, Gone };
  const ThrownAbility& Thrown() const { return PresetAs<ThrownAbility>(); }
  bool IsHandReady() const;
  void Attack();
  Vec3 ThrowForce() const;
  Vec3 StartPoint() const;
  void ChangeMeshState(bool visible) const;

  Ref<SceneObject> m_projectileSpawn;  // where the thing leaves the hand
  Ref<WeaponAnimationEventsController> animationEventsController;
  Phase m_phase = Phase::Idle;
};

}  // namespace game
