#include <string_view>
#include <vector>

#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/IBattleWidget.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// Parts of the screen that appear or disappear while the player aims: through a scope (sniper) or open sights (rifle).
struct AimObjects {
  std::vector<Ref<CanvasGroup>> sniper, rifle;

  void Show(std::string_view aimType, bool shown) const {
    const auto* groups = aimType == "SNIPER" ? &sniper : aimType == "AK" ? &rifle : nullptr;
    if (!groups) return;
    for (const Ref<CanvasGroup>& group : *groups) {
      group->SetAlpha(shown ? 1 : 0);
      group->interactable = group->blocksTouches = shown;
    }
  }
};

// The picture of a scope. It jumps with each shot.
class WeaponAimUI final : public Component {
 public:
  void Show(bool shown) { m_image->Enable(shown); }
  void Kick() { m_kickedFor = 0; }
  void OnFrame() override {
    if (m_kickedFor > m_scaleAnimationCurve.Length()) return;
    m_kickedFor += Clock::FrameTime();
    Object().SetLocalScale(Vec3(m_scaleAnimationCurve.At(m_kickedFor)));
  }
  static void Fields(auto&& field) { field(Names<&WeaponAimUI::m_image, &WeaponAimUI::m_scaleAnimationCurve>); }

 private:
  Ref<Image> m_image;
  Curve m_scaleAnimationCurve;
  float m_kickedFor = 1e9f;  // seconds since the last shot
};
const Registered<WeaponAimUI> registeredScope;

// Changes the screen while the player aims. It goes dark for a moment as a look through a scope begins or ends.
class AimObjectsToggleController final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
    weapons->AimStateChanged += {this, [this](IWeaponController& weapon, bool aims) { Change(weapon, aims); }};
    weapons->SniperAimStateChanged += {this, &AimObjectsToggleController::OnSniperAimStateChanged};
    Broadcaster::On<Shooted>() += {this, &AimObjectsToggleController::OnShot};
  }
  static void Fields(auto&& field) {
    using T = AimObjectsToggleController;
    field(Names<&T::m_textureAimSniper, &T::m_aimBlackBackground, &T::m_onAimDisabledCanvases,
                &T::m_onAimEnabledCanvases>);
  }

 private:
  void Change(const IWeaponController& weapon, bool aims) {
    m_onAimDisabledCanvases.Show(weapon.Preset().aimTypeSprite, !aims);
    m_onAimEnabledCanvases.Show(weapon.Preset().aimTypeSprite, aims);
  }
  void OnSniperAimStateChanged(IWeaponController& weapon, const SniperAimState& state) {
    m_darkening.Stop();
    if (state.force) {
      SetDarkness(0);
      m_textureAimSniper->Show(state.state);
    } else {
      m_darkening = StartRoutine(GoThroughTheDark(state));
    }
    Change(weapon, state.state);
  }
  Routine GoThroughTheDark(SniperAimState state) {
    const double dark = Clock::Now() + state.timeChange;
    for (; Clock::Now() < dark; co_await nextFrame()) {
      const float left = static_cast<float>(dark - Clock::Now());
      if (left < state.timeStart) SetDarkness(1 - left / state.timeStart);
    }
    m_textureAimSniper->Show(state.state);
    const double end = Clock::Now() + state.timeDestroyAim;
    for (; Clock::Now() < end; co_await nextFrame())
      SetDarkness(static_cast<float>(end - Clock::Now()) / state.timeDestroyAim);
    SetDarkness(0);
  }
  void SetDarkness(float alpha) {
    m_aimBlackBackground->Enable(alpha > 0);
    m_aimBlackBackground->color.a = alpha;
  }
  void OnShot(const Shooted& shot) {
    if (shot.weapon.Preset().aimTypeSprite == "SNIPER") m_textureAimSniper->Kick();
  }

  Ref<WeaponAimUI> m_textureAimSniper;
  Ref<Image> m_aimBlackBackground;
  AimObjects m_onAimDisabledCanvases, m_onAimEnabledCanvases;
  RoutineHandle m_darkening;
};
const Registered<AimObjectsToggleController> registered;

}  // namespace
}  // namespace game
