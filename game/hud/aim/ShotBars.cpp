#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "game/hud/IBattleWidget.h"
#include "game/player/IPlayerMoveController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// A bar that fills while the player waits for something, and then fades; if the player gives up, it empties again.
class WaitShootBarController : public Component {
 public:
  void Show(float seconds, bool isActiveHide) {  // isActiveHide: fades once it is full
    Begin(0, 1, seconds);
    m_isActiveHide = isActiveHide;
  }
  void ResetToStart(float multiple) {  // empties it, `multiple` times as slowly as it has filled
    Begin(m_bar->FillAmount(), 0, m_showTime * m_bar->FillAmount() * multiple);
    m_isActiveHide = true;
  }
  void ResetToEnd(float timeLeft, float allTime, bool isActiveHide) {
    Begin(1 - timeLeft / allTime, 1, timeLeft);
    m_isActiveHide = isActiveHide;
  }
  void MomentalHide() {  // begins to fade at once
    m_isActiveHide = true;
    m_end = Clock::Now();
  }
  void Hide() { Object().SetActive(false); }

  void OnFrame() override {
    const float left = static_cast<float>(m_end - Clock::Now());
    m_bar->SetFillAmount(left > 0 ? Lerp(m_to, m_from, left / m_showTime) : m_to);
    if (!m_isActiveHide) return;
    m_bar->color.a = std::clamp(1 + left / m_timeAlphaDestroy, 0.0f, 1.0f);
    if (m_bar->color.a == 0) Hide();
  }
  static void Fields(auto&& field) {
    field(Names<&WaitShootBarController::m_timeAlphaDestroy, &WaitShootBarController::m_bar>);
  }

 private:
  void Begin(float from, float to, float seconds) {
    m_from = from;
    m_to = to;
    m_showTime = seconds;
    m_end = Clock::Now() + seconds;
    m_bar->color.a = 1;
    Object().SetActive(true);
  }

  float m_timeAlphaDestroy = 0.25f;  // seconds
  Ref<Image> m_bar;
  float m_from = 0, m_to = 1, m_showTime = 0;
  double m_end = 0;
  bool m_isActiveHide = false;
};

// Fills during the pause until the gun may fire again.
class CooldownWeaponBarController final : public WaitShootBarController, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    localPlayer.PlayerWeaponController()->CooldownStarted +=
        {this, [this](IWeaponController&, float seconds) { Show(seconds, /*isActiveHide=*/true); }};
    localPlayer.LocalPlayerStartDying += {this, &CooldownWeaponBarController::Hide};
    localPlayer.LocalPlayerRespawned += {this, &CooldownWeaponBarController::Hide};
    Hide();
  }
  static void Fields(auto&& field) { WaitShootBarController::Fields(field); }
};
const Registered<CooldownWeaponBarController> registeredCooldown;

// Marks that close in on the crosshair while the gun waits before it fires, and open again if it doesn't.
class NewWaitShootBar final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
    weapons->MainWeaponSelectionStarted += {this, &NewWaitShootBar::Observe};
    weapons->MomentalHideCooldownShoot += {this, &NewWaitShootBar::Hide};
    localPlayer.LocalPlayerStartDying += {this, &NewWaitShootBar::Hide};
    localPlayer.LocalPlayerRespawned += {this, &NewWaitShootBar::Hide};
    if (const Ref<IWeaponController> weapon = weapons->CurrentWeapon()) Observe(*weapon);
    Hide();
  }
  void OnFrame() override {
    m_progress = MoveTowards(m_progress, m_target, m_speed * Clock::FrameTime());
    Draw();
    if (m_progress == m_target) Object().SetActive(false);
  }
  static void Fields(auto&& field) {
    using T = NewWaitShootBar;
    field(Names<&T::m_activeAim, &T::m_radius, &T::m_startColor, &T::m_toColor, &T::m_moveEasing, &T::m_colorEasing>);
  }

 private:
  void Observe(IWeaponController& weapon) {
    if (m_weapon) {
      m_weapon->ShowCooldownToShoot -= {this, &NewWaitShootBar::Close};
      m_weapon->HideCooldownShoot -= {this, &NewWaitShootBar::Open};
    }
    m_weapon = weapon;
    weapon.ShowCooldownToShoot += {this, &NewWaitShootBar::Close};
    weapon.HideCooldownShoot += {this, &NewWaitShootBar::Open};
  }
  void Close(float seconds) { GoTo(1, seconds); }
  void Open(float seconds) { GoTo(0, seconds); }
  void GoTo(float progress, float seconds) {
    m_target = progress;
    m_speed = seconds > 0 ? 1 / seconds : 0;
    if (seconds <= 0) m_progress = progress;
    Draw();
    Object().SetActive(m_progress != m_target);
  }
  void Hide() { GoTo(0, 0); }
  void Draw() {
    RectOf(Object())->SetSize(Vec2(m_radius * (1 - m_moveEasing.At(m_progress))));
    m_activeAim->color = Lerp(m_startColor, m_toColor, m_colorEasing.At(m_progress));
  }

  Ref<Image> m_activeAim;
  float m_radius = 0;
  Color m_startColor, m_toColor;
  Curve m_moveEasing, m_colorEasing;
  Ref<IWeaponController> m_weapon;
  float m_progress = 0;  // 0: the marks are open, 1: closed
  float m_target = 0;    // where m_progress moves to
  float m_speed = 0;     // change of m_progress in a second
};
const Registered<NewWaitShootBar> registeredWait;

// Fills while the player walks straight ahead, until that becomes a run.
class WaitSprintBar final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerMoveController> move = localPlayer.PlayerMoveController();
    if (!move) return;
    move->StartSprint += {this, &WaitSprintBar::Start};
    move->EndSprint += {this, &WaitSprintBar::Reset};
    Reset();
  }
  void OnFrame() override {
    if (!m_background->IsEnabled()) return;
    const float left = static_cast<float>(m_end - Clock::Now());
    m_bar->SetFillAmount(left > 0 ? m_curve.At(1 - left / m_seconds) : 1);
    if (left > 0) return;
    m_background->Enable(false);
    Object().Find<Animator>()->SetTrigger("End");
  }
  static void Fields(auto&& field) {
    field(Names<&WaitSprintBar::m_bar, &WaitSprintBar::m_curve, &WaitSprintBar::m_background>);
  }

 private:
  void Start(float seconds) {
    m_seconds = seconds;
    m_end = Clock::Now() + seconds;
    m_background->Enable(true);
  }
  void Reset() {
    m_background->Enable(false);
    m_bar->SetFillAmount(0);
    Object().Find<Animator>()->SetTrigger("Start");
  }

  Ref<Image> m_bar, m_background;
  Curve m_curve;
  float m_seconds = 0;
  double m_end = 0;
};
const Registered<WaitSprintBar> registeredSprint;

}  // namespace
}  // namespace game
