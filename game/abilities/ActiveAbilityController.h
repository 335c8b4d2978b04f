#pragma once
#include "engine/assets/Record.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"

namespace game {

struct LocalDamageMessageSended;
struct KillLocalEnemy;

// Base of all abilities. Time, kills and damage charge it, and each use takes PointsToUse. A kind says what a press does:
//
//   bool DashAbilityController::StartApply() {
//     if (!ActiveAbilityController::StartApply()) return false;
//     Owner().PlayerMoveController()->StartDash();
//     return true;
//   }
//
// and calls EndApplyHandler when that is over, in a later frame. Its object is shown only while it is held, so it counts time
// in OnUpdate.
class ActiveAbilityController : public BaseGameObject, public IActiveAbilityController {
 public:
  SceneObject& Object() const override { return Component::Object(); }
  const ActiveAbility& Preset() const override { return *m_preset; }
  float CurrentCollectedPoints() const { return m_currentCollectedPoints; }
  float CurrentNormalizedPointsProgress() const override;
  bool Available() const override;
  void SetCurrentPoints(float points);
  Event<> AbilityPointsUpdated;

  virtual void Init(IGamePlayerController& owner);  // of the local player's; those of others stay as they are
  void OnPressAbility(bool isPress);
  virtual void Reset();  // puts it away, as at the end of a life; spent only if it IsOut

  // On the copies that others have.
  virtual void OnStartedRemotely() {}
  virtual void OnEndedRempotely() {}

  static void Fields(auto&& field) {
    field(Names<&ActiveAbilityController::m_preset>);
    field(Names<&ActiveAbilityController::m_effect>, Optional);
  }

 protected:
  virtual bool StartApply() { return Available(); }  // on a press. An override asks this one first
  virtual void EndApply() {}                         // the button was let go
  virtual void OnUpdate();                           // each frame, held or not. An override calls this one first
  virtual void EndApplyHandler();                    // the use is over
  virtual bool IsOut() const { return false; }       // what it makes is in the world, though the use goes on

  // What the template is set up with: PresetAs<DashAbilityContainer>().
  template <class Container> const Container& PresetAs() const { return dynamic_cast<const Container&>(*m_preset); }
  IGamePlayerController& Owner() const { return *m_owner; }
  SceneObject& CameraTransform() const { return *m_cameraTransform; }
  void MakeSound(std::string_view soundType) const;  // of its own sounds
  void ShowBurst(const SceneObject& from) const;     // its effect, forward from there; none: nothing

  double lastApplyTime = 0;  // until then presses don't count; game time

 private:
  void AddPoints(float points);
  void OnLocalPlayerKillSomebody(const KillLocalEnemy& kill);
  void OnDamageDealedToRemotePlayer(const LocalDamageMessageSended& hit);

  Ref<ActiveAbility> m_preset;
  Ref<SceneObject> m_effect;
  Ref<IGamePlayerController> m_owner;
  Ref<SceneObject> m_cameraTransform;
  float m_currentCollectedPoints = 0;
  bool m_isActiveShoot = false;  // a use is under way
};

}  // namespace game
