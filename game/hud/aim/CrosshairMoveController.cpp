#include <algorithm>
#include <array>

#include "engine/animation/Animator.h"
#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleEvents.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/IBattleWidget.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// Marks around the crosshair that jump with each hit. Each further hit on the same player makes them wider.
class DamageIndicator final : public Component {
 public:
  void OnShot(Ref<IGamePlayerController> at) {  // null: it isn't known who was hit
    m_animation->Play("OnDamage");
    if (at) m_resetAt = Clock::Now() + m_scaleResetTime;
    const bool isSame = at && at == m_lastHitPlayer;
    if (at) m_lastHitPlayer = at;
    SetScale(isSame ? m_scale + m_scalePerShot : 1);
  }
  void OnKill() { m_animation->Play("OnKill"); }
  void OnFrame() override {
    if (m_scale != 1 && Clock::Now() > m_resetAt) SetScale(1);
  }
  static void Fields(auto&& field) {
    using T = DamageIndicator;
    field(Names<&T::m_animation, &T::m_indicators, &T::m_indicatorMaxScale, &T::m_scalePerShot, &T::m_scaleResetTime>);
  }

 private:
  void SetScale(float scale) {
    m_scale = std::min(scale, m_indicatorMaxScale);
    for (const Ref<Image>& indicator : m_indicators) indicator->Object().SetLocalScale({m_scale, 1, 1});
  }

  Ref<Animator> m_animation;
  std::vector<Ref<Image>> m_indicators;
  float m_indicatorMaxScale = 3.5f, m_scalePerShot = 0.02f, m_scaleResetTime = 0.75f;
  float m_scale = 1;
  double m_resetAt = 0;
  Ref<IGamePlayerController> m_lastHitPlayer;
};
const Registered<DamageIndicator> registeredIndicator;

// The crosshair: as wide as the shots spread, and red on an enemy.
class CrosshairMoveController final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_weapons = localPlayer.PlayerWeaponController();
    m_weapons->Updated += {this, &CrosshairMoveController::OnWeaponUpdated};
    m_weapons->MainWeaponSelectionStarted += {this, &CrosshairMoveController::Hide};
    m_weapons->MainWeaponSelected += {this, &CrosshairMoveController::OnMainWeaponSelected};
    if (const Ref<IWeaponController> weapon = m_weapons->CurrentWeapon()) OnMainWeaponSelected(*weapon);
    Broadcaster::On<DealDamageToSomebody>() += {this, &CrosshairMoveController::OnDealDamageToSomebody};
    Broadcaster::On<KillLocalEnemy>() += {this, &CrosshairMoveController::OnKill};
  }
  void OnFrame() override {
    if (!m_weapons) return;
    const float offset = GlobalBattleSettingsContainer::Instance()->koeff * m_weapons->TotalSpread();
    m_topLine->Object().SetLocalPosition({0, offset, 0});
    m_rightLine->Object().SetLocalPosition({offset, 0, 0});
    m_bottomLine->Object().SetLocalPosition({0, -offset, 0});
    m_leftLine->Object().SetLocalPosition({-offset, 0, 0});
    Blend();
  }
  static void Fields(auto&& field) {
    using T = CrosshairMoveController;
    field(Names<&T::m_leftLine, &T::m_rightLine, &T::m_topLine, &T::m_bottomLine, &T::m_centerPoint,
                &T::m_distanceBlockStateSprite, &T::m_distanceBlockStateText, &T::m_canvasGroup, &T::m_hideCurve,
                &T::m_hideSpeed, &T::m_damageIndicator, &T::m_colorNormal, &T::m_colorDamage, &T::m_toDamageColorSpeed,
                &T::m_toNormalColorSpeed>);
  }

 private:
  // Hides the crosshair while the player changes guns.
  void Hide() { m_hiding = StartRoutine(FadeOut()); }
  Routine FadeOut() {
    const float alpha = m_canvasGroup->Alpha();
    for (float part = 0; part < 1; co_await nextFrame()) {
      part = std::min(part + Clock::FrameTime() * m_hideSpeed, 1.0f);
      m_canvasGroup->SetAlpha(alpha * m_hideCurve.At(part));
    }
  }
  void OnMainWeaponSelected(IWeaponController& weapon) {
    m_hiding.Stop();
    m_canvasGroup->SetAlpha(weapon.EquippedWeaponData().ServerContainer.SpreadData().showCrosshair ? 1 : 0);
  }
  void OnWeaponUpdated(IWeaponController& weapon, const PlayerWeaponState& state) {
    const bool isTooFar = state.crosshairState == CrosshairState::DistanceBlock;
    m_distanceBlockStateSprite->SetActive(isTooFar);
    if (!isTooFar) {
      m_isOnEnemy = state.crosshairState == CrosshairState::Enemy;
      return;
    }
    const float reach = weapon.EquippedWeaponData().ServerContainer.MaxDistance();
    const int metres = static_cast<int>(state.hitDistance - reach) + 1;
    if (metres != std::exchange(m_metresTooFar, metres)) m_distanceBlockStateText->text = std::to_string(metres) + "m";
  }
  void OnDealDamageToSomebody(const DealDamageToSomebody& shot) { m_damageIndicator->OnShot(shot.victim); }
  void OnKill(const KillLocalEnemy& kill) {
    if (kill.isMine) m_damageIndicator->OnKill();
  }

  void Blend() {
    const Color& target = m_isOnEnemy ? m_colorDamage : m_colorNormal;
    const float share = (m_isOnEnemy ? m_toDamageColorSpeed : m_toNormalColorSpeed) * Clock::FrameTime();
    const Color color = Lerp(m_centerPoint->color, target, share);
    for (const Ref<Image>& part : {m_leftLine, m_rightLine, m_topLine, m_bottomLine, m_centerPoint})
      part->color = color;
  }

  Ref<Image> m_leftLine, m_rightLine, m_topLine, m_bottomLine, m_centerPoint;
  Ref<SceneObject> m_distanceBlockStateSprite;
  Ref<Text> m_distanceBlockStateText;
  Ref<CanvasGroup> m_canvasGroup;
  Curve m_hideCurve;
  float m_hideSpeed = 1;  // 1: m_hideCurve takes a second; 2: half a second
  RoutineHandle m_hiding;
  Ref<DamageIndicator> m_damageIndicator;
  Color m_colorNormal, m_colorDamage{1, 0, 0, 1};
  float m_toDamageColorSpeed = 20, m_toNormalColorSpeed = 10;  // the higher, the sooner that colour is reached

  Ref<IPlayerWeaponController> m_weapons;
  bool m_isOnEnemy = false;
  int m_metresTooFar = 0;
};
const Registered<CrosshairMoveController> registered;

}  // namespace
}  // namespace game
