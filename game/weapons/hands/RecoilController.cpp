#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/Broadcaster.h"
#include "game/foundation/CinderLog.h"
#include "game/foundation/ControllersManager.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/IRecoilController.h"

namespace game {
namespace {

// Each shot pushes the view up and to a side, on from where it is, and then it comes back.
class RecoilController final : public BaseGameObject, public IRecoilController {
 public:
  void OnCreate() override;
  Vec2 CurrentSens() const override;
  void UpdateRecoil() override;

 private:
  enum class RecoilState { None, Recoiling, Recovering };
  Ref<IWeaponController> Weapon() const;
  void AddRecoil(EventParams);
  void MoveTo(Vec3 target, float seconds, RecoilState then);

  RecoilState m_recoilState = RecoilState::None;
  Vec3 m_current{0}, m_target{0};  // degrees: up, to the right
  float m_maxRecoilDistanse = 0, m_recoilTime = 0, m_recoverTime = 0;
};

void RecoilController::OnCreate() {
  BaseGameObject::OnCreate();
  ControllersManager::Instance().Broadcaster().AddListener(BroadcasterEventCodes::Shooted,
                                                           {this, &RecoilController::AddRecoil});
}

Ref<IWeaponController> RecoilController::Weapon() const {
  const auto weapons = Object().FindInParents<IPlayerWeaponController>();
  return weapons ? weapons->CurrentWeapon() : nullptr;
}

Vec2 RecoilController::CurrentSens() const {
  const Ref<IWeaponController> weapon = Weapon();
  if (m_recoilState != RecoilState::Recovering || !weapon) return Vec2(1);
  return weapon->EquippedWeaponData().ServerContainer.RecoilData().Sens;
}

void RecoilController::AddRecoil(EventParams) {
  constexpr int rightOutOf100 = 51;
  const Ref<IWeaponController> weapon = Weapon();
  if (!weapon) return;
  const RecoilSettings& settings = weapon->EquippedWeaponData().ServerContainer.RecoilData();
  const float share = weapon->IsActiveAim() ? settings.DownsightCoef : 1;
  const Vec2 most = settings.MaxAngle * share, least = settings.MinAngleStep * share,
             step = settings.MaxAngleStep * share;
  const float aside = Random::Shared().Between(least.x, step.x), up = Random::Shared().Between(least.y, step.y);
  const bool isRight = Random::Shared().Below(100) < rightOutOf100;

  m_target.x = std::min(m_current.x + up, most.y);
  m_target.y = std::clamp(m_current.y + (isRight ? aside : -aside), -most.x, most.x);
  m_maxRecoilDistanse = glm::length(most);
  m_recoilTime = settings.RecoilTime * share;
  m_recoverTime = settings.RecoverTime * share;
  if (m_recoilTime <= 0) CinderLog::LogWarning("CurrentRecoilTime for {0} is 0 !!!", weapon->Preset().presetId);
  if (m_recoverTime <= 0) CinderLog::LogWarning("CurrentRecoverTime for {0} is 0 !!!", weapon->Preset().presetId);
  m_recoilState = RecoilState::Recoiling;
}

void RecoilController::UpdateRecoil() {
  if (m_recoilState == RecoilState::Recoiling) {
    MoveTo(m_target, m_recoilTime, RecoilState::Recovering);
  } else if (m_recoilState == RecoilState::Recovering) {
    MoveTo(Vec3(0), m_recoverTime, RecoilState::None);
  }
  Object().SetLocalRotation(FromEuler({-m_current.x, m_current.y, 0}));
}

// The longest way takes that time, a shorter one less.
void RecoilController::MoveTo(Vec3 target, float seconds, RecoilState then) {
  const float step = m_maxRecoilDistanse * Clock::FrameTime() / seconds;
  m_current = seconds > 0 ? MoveTowards(m_current, target, step) : target;
  if (m_current == target) m_recoilState = then;
}

const Registered<RecoilController> registered;

}  // namespace
}  // namespace game
