#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/IRecoilController.h"

namespace game {
namespace {

// Each shot pushes the view farther up, and to a side. Then the view comes back.
class RecoilController final : public BaseGameObject, public IRecoilController {
 public:
  void OnCreate() override { Broadcaster::On<Shooted>() += {this, &RecoilController::AddRecoil}; }

  Vec2 CurrentSens() const override {
    const Ref<IWeaponController> weapon = Weapon();
    if (m_recoilState != RecoilState::Recovering || !weapon) return Vec2(1);
    return weapon->EquippedWeaponData().ServerContainer.RecoilData().Sens;
  }

  // A long frame can do both: take the view up to the kick's target, and begin to bring it back.
  void UpdateRecoil() override {
    float frame = Clock::FrameTime();
    if (m_recoilState == RecoilState::Recoiling) {
      frame = MoveTo(m_target, m_recoilTime, frame, RecoilState::Recovering);
    }
    if (m_recoilState == RecoilState::Recovering) MoveTo(Vec3(0), m_recoverTime, frame, RecoilState::None);
    Object().SetLocalRotation(FromEuler({-m_current.x, m_current.y, 0}));
  }

 private:
  enum class RecoilState { None, Recoiling, Recovering };

  Ref<IWeaponController> Weapon() const {
    const auto weapons = Object().FindInParents<IPlayerWeaponController>();
    return weapons ? weapons->CurrentWeapon() : nullptr;
  }

  void AddRecoil() {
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

  // The longest way takes `seconds`, a shorter one less. Returns what is left of the frame.
  float MoveTo(Vec3 target, float seconds, float frame, RecoilState then) {
    const float way = glm::distance(m_current, target);
    const float needed = m_maxRecoilDistanse > 0 ? std::max(seconds, 0.0f) * way / m_maxRecoilDistanse : 0;
    if (needed > frame) {
      m_current = Lerp(m_current, target, frame / needed);
      return 0;
    }
    m_current = target;
    m_recoilState = then;
    return frame - needed;
  }

  RecoilState m_recoilState = RecoilState::None;
  Vec3 m_current{0}, m_target{0};  // degrees up and to the right
  float m_maxRecoilDistanse = 0, m_recoilTime = 0, m_recoverTime = 0;
};

const Registered<RecoilController> registered;

}  // namespace
}  // namespace game
