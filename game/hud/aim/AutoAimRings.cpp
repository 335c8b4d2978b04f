#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/TunedContainers.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/weapons/SupportAimSettingsContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/IBattleWidget.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// For guns that fire by themselves: a ring that closes in as an enemy comes nearer to the middle.
class AutoAimIndicator final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_weapons = localPlayer.PlayerWeaponController();
    m_help = localPlayer.Object().Find<IAutoAimController>();
    m_battle = FindController<IBattleSceneController>();
    if (!m_weapons || !m_help || !m_battle) return;
    m_camera = localPlayer.CameraInfo()->mainCamera;
    m_weapons->Updated += {this, &AutoAimIndicator::OnWeaponUpdated};
    m_weapons->MainWeaponShot += {this, [this] { m_hiddenUntil = Clock::Now() + Data().delayAfterShoot; }};
  }
  void OnLateFrame() override {
    if (!m_camera) return;
    const bool isShown = std::exchange(m_isWanted, false) && Clock::Now() >= m_hiddenUntil;
    m_group->SetAlpha(isShown ? 1 : 0);
    m_closeness =
        isShown ? MoveTowards(m_closeness, FindCloseness(), Data().interpolationSpeed * Clock::FrameTime()) : 0;
    const float radius = Lerp(Data().defaultIndicatorRadius, Data().aimedIndicatorRadius, m_closeness);
    RectOf(m_activeAim->Object())->SetSize(Vec2(2 * radius));
    m_activeAim->color = Lerp(Data().startColor, Data().endColor, m_closeness);
  }
  static void Fields(auto&& field) { field(Names<&AutoAimIndicator::m_activeAim, &AutoAimIndicator::m_group>); }

 private:
  const AutoAimIndicatorData& Data() const { return m_help->Settings().IndicatorData(); }

  // Each frame with a gun in use.
  void OnWeaponUpdated(IWeaponController& weapon, const PlayerWeaponState& state) {
    m_isWanted = state.autoAimIndicatorVisible && !weapon.IsReloading() && weapon.CurrentClipAmmo() > 0;
  }

  // 1: somebody is right there.
  float FindCloseness() const {
    const Vec3 eye = m_camera->Object().Position();
    float best = 1, closeness = 0;
    for (const Ref<PlayerModel>& enemy : m_battle->EnemyModels()) {
      if (!enemy || !enemy->PlayerTransform || !enemy->Controller || enemy->Controller->IsDead()) continue;
      const Vec3 seen = m_camera->ToViewport(NearestPoint(enemy->PlayerTransform->Position()));
      const float aside = glm::distance(Vec2(seen), Vec2(0.5f));
      const float away = glm::distance(eye, enemy->PlayerTransform->Position());
      if (seen.z <= 0 || aside >= best || !enemy->Controller->IsVisible(eye, away, Walls())) continue;
      best = aside;
      closeness = ClosenessAt(aside, away);
    }
    return closeness;
  }
  float ClosenessAt(float aside, float away) const {
    const float scale = Data().curve.At(1 - away / Data().playersDistanceThreshold);
    const float outer = std::max(Data().maxDistance * scale, Data().maxDistanceThreshold);
    const float inner = std::max(Data().minDistance * scale, Data().minDistanceThreshold);
    return std::clamp(InverseLerp(outer, inner, aside), 0.0f, 1.0f);
  }
  // Of a body that stands there, to the middle of the view.
  Vec3 NearestPoint(Vec3 body) const {
    constexpr float HalfHeight = 0.9f, Radius = 0.4f;
    const Vec3 eye = m_camera->Object().Position(), ahead = m_camera->Object().Forward();
    const Vec3 aimed = eye + ahead * std::max(glm::dot(body - eye, ahead), 0.0f);
    const Vec3 aside = ClampLength((aimed - body) * Vec3(1, 0, 1), Radius);
    return {body.x + aside.x, std::clamp(aimed.y, body.y - HalfHeight, body.y + HalfHeight), body.z + aside.z};
  }
  static LayerMask Walls() { return {~Layers::Mask({"Enemy", "Player", "Ragdoll", "PlayerCollisionLayer"}).bits}; }

  Ref<Image> m_activeAim;
  Ref<CanvasGroup> m_group;
  Ref<IPlayerWeaponController> m_weapons;
  Ref<IAutoAimController> m_help;
  Ref<IBattleSceneController> m_battle;
  Ref<Camera> m_camera;
  bool m_isWanted = false;
  double m_hiddenUntil = 0;
  float m_closeness = 0;
};
const Registered<AutoAimIndicator> registeredRing;

// A ring that opens with every shot of a gun that can fire by itself. It goes when the enemy leaves the crosshair.
class ShootIndicator final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
    weapons->MainWeaponShot += {this, &ShootIndicator::OnShot};
    weapons->Updated += {this, [this](IWeaponController&, const PlayerWeaponState& state) {
                           if (!state.autoAimIndicatorVisible) Hide();
                         }};
    Broadcaster::On<SetPlayerInFocus>() += {this, &ShootIndicator::OnFocus};
  }
  void OnFrame() override {
    if (m_age >= m_preset->duration) return;
    m_age += Clock::FrameTime();
    if (m_age >= m_preset->duration) return Hide();
    const float share = m_age / m_preset->duration;
    m_image->color = Lerp(m_preset->startColor, m_preset->endColor, share);
    RectOf(Object())->SetSize(Vec2(Lerp(m_preset->startRadius, m_preset->endRadius, share)));
    m_canvasGroup->SetAlpha(1);
  }
  static void Fields(auto&& field) {
    field(Names<&ShootIndicator::m_preset, &ShootIndicator::m_image, &ShootIndicator::m_canvasGroup>);
  }

 private:
  void OnShot(IWeaponController& weapon) {
    if (m_clientSettings->Controls().AutoShoot && weapon.Preset().isAutoShoot) m_age = 0;
  }
  void OnFocus(const SetPlayerInFocus& focus) {
    if (!focus.enemy) Hide();
  }
  void Hide() {
    m_age = m_preset->duration;
    m_canvasGroup->SetAlpha(0);
  }

  Ref<ShootIndicatorContainer> m_preset;
  Ref<Image> m_image;
  Ref<CanvasGroup> m_canvasGroup;
  LazyInjection<IClientSettings> m_clientSettings;
  float m_age = 1e9f;  // seconds since the shot
};
const Registered<ShootIndicator> registeredPulse;

}  // namespace
}  // namespace game
