#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "game/battle/BattleEvents.h"
#include "game/data/SerializableContainer.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/aim/AutoAimIndicatorController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

// The looks of ShootIndicator's ring.
struct ShootIndicatorContainer : Asset {
  float duration = 0.5f;  // seconds
  Color startColor, endColor;
  float startRadius = 1, endRadius = 1;

  static void Fields(auto&& field) {
    using T = ShootIndicatorContainer;
    field(Names<&T::duration, &T::startColor, &T::endColor, &T::startRadius, &T::endRadius>);
  }
};

namespace {

// For guns that fire by themselves: a ring that closes in as an enemy comes nearer to the middle of the view. It is
// hidden during shots and reloads.
class AutoAimIndicator final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
    m_controller = localPlayer.Object().Find<AutoAimIndicatorController>();
    if (!m_controller)
      return CinderLog::LogError("Unable to get AutoAimIndicatorController component on {0}",
                                 localPlayer.Object().name);
    m_controller->Updated += {this, &AutoAimIndicator::UpdateSize};
    weapons->Updated += {this, &AutoAimIndicator::OnWeaponUpdated};
    weapons->MainWeaponShot += {this, [this] { m_hiddenUntil = Clock::Now() + Data().delayAfterShoot; }};
  }
  void OnLateFrame() override {
    const bool isShown = std::exchange(m_isWanted, false) && Clock::Now() >= m_hiddenUntil;
    m_group->SetAlpha(isShown ? 1 : 0);
  }
  static void Fields(auto&& field) { field(Names<&AutoAimIndicator::m_activeAim, &AutoAimIndicator::m_group>); }

 private:
  const AutoAimIndicatorData& Data() const { return m_controller->AutoAimIndicatorData(); }

  // Called in each frame in which a gun is in use.
  void OnWeaponUpdated(IWeaponController& weapon, const PlayerWeaponState& state) {
    m_isWanted = state.autoAimIndicatorVisible && !weapon.IsReloading() && weapon.CurrentClipAmmo() > 0;
  }
  void UpdateSize(float closeness) {
    const float radius = Lerp(Data().defaultIndicatorRadius, Data().aimedIndicatorRadius, closeness);
    RectOf(m_activeAim->Object())->SetSize(Vec2(2 * radius));
    m_activeAim->color = Lerp(Data().startColor, Data().endColor, closeness);
  }

  Ref<Image> m_activeAim;
  Ref<CanvasGroup> m_group;
  Ref<AutoAimIndicatorController> m_controller;
  bool m_isWanted = false;
  double m_hiddenUntil = 0;
};
const Registered<ShootIndicatorContainer> shootIndicator;
const Registered<AutoAimIndicator> registeredRing;

// A ring that opens with every shot of a gun that can fire by itself, and goes when the crosshair leaves the enemy.
class ShootIndicator final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
    weapons->MainWeaponShot += {this, &ShootIndicator::OnShot};
    weapons->Updated += By(this, [this](IWeaponController&, const PlayerWeaponState& state) {
      if (!state.autoAimIndicatorVisible) Hide();
    });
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
