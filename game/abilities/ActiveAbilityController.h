#pragma once
#include "engine/assets/Record.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"

namespace game {

struct LocalDamageMessageSended;
struct KillLocalEnemy;

// Base of all abilities. Time, kills and damage charge it, and each use takes PointsToUse. A subclass says what a press
// does:
//
//   bool DashAbilityController::StartApply() {
//     if (!ActiveAbilityController::StartApply()) return false;
//     Owner().PlayerMoveController()->StartDash();
//     return true;
//   }
//
// and calls EndApplyHandler when that is over, in a later frame. The ability's object is active only while it is held,
// so subclasses count time in OnUpdate, not in OnFrame.
class ActiveAbilityController : public BaseGameObject, public IActiveAbilityController {
 public:
  SceneObject& Object() const override { return Component::Object(); }
  const ActiveAbility& Preset() const override { return *m_preset; }
  float CurrentCollectedPoints() const { return m_currentCollectedPoints; }
  float CurrentNormalizedPointsProgress() const override;
  bool Available() const override;
  void SetCurrentPoints(float points);
  Event<> AbilityPointsUpdated;

  virtual void Init(IGamePlayerController& owner);  // only for the local player's ability
  void OnPressAbility(bool isPress);
  virtual void Reset();  // called as a life begins and ends; a use under way costs points only if IsOut()

  // Called on copies of other players' abilities.
  virtual void OnStartedRemotely() {}
  virtual void OnEndedRempotely() {}

  static void Fields(auto&& field) {
    field(Names<&ActiveAbilityController::m_preset>);
    field(Names<&ActiveAbilityController::m_effect>, Optional);
  }

 protected:
  virtual bool StartApply() { return Available(); }  // called for a press; an override asks this one first
  virtual void EndApply() {}                         // the button was released
  virtual void OnUpdate();                           // called in each frame; an override calls this one first
  virtual void EndApplyHandler();                    // ends the use, and takes its points
  virtual bool IsOut() const { return false; }       // true: what this use throws or puts up is already in the scene

  // The preset that the template names, as its own type: PresetAs<DashAbilityContainer>().
  template <class Container> const Container& PresetAs() const { return dynamic_cast<const Container&>(*m_preset); }
  IGamePlayerController& Owner() const { return *m_owner; }
  SceneObject& CameraTransform() const { return *m_cameraTransform; }
  void MakeSound(std::string_view soundType) const;  // one of the ability's own sounds
  void ShowBurst(const SceneObject& from) const;     // shows m_effect, if there is one, at `from` and in its direction

  double lastApplyTime = 0;  // game time until which presses don't count

 private:
  void AddPoints(float points);
  void OnLocalPlayerKillSomebody(const KillLocalEnemy& kill);
  void OnDamageDealedToRemotePlayer(const LocalDamageMessageSended& hit);

  Ref<ActiveAbility> m_preset;
  Ref<SceneObject> m_effect;
  Ref<IGamePlayerController> m_owner;
  Ref<SceneObject> m_cameraTransform;
  float m_currentCollectedPoints = 0;
  bool m_isActiveShoot = false;  // true: the ability is in use
};

}  // namespace game
