#include <algorithm>
#include <memory>
#include <utility>

#include "engine/assets/Record.h"
#include "engine/core/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleModeController.h"
#include "game/data/players/InputSettingsContainer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/IGuiManager.h"
#include "game/gui/widgets/PageModel.h"
#include "game/input/BattleControls.h"
#include "game/input/DesktopInputController.h"
#include "game/input/IInputController.h"
#include "game/input/Joystick.h"
#include "game/input/MobileInputController.h"
#include "game/input/UIButtonController.h"

namespace game {
namespace {

struct Click {
  Ref<UIButtonController> UIBattleControllsContainer::*button;
  Event<> IInputController::*event;
};
constexpr Click Clicks[] = {
    {&UIBattleControllsContainer::buttonReload, &IInputController::eReloading},
    {&UIBattleControllsContainer::buttonZoom, &IInputController::eAim},
    {&UIBattleControllsContainer::buttonMelle, &IInputController::eMeleeAttack},
    {&UIBattleControllsContainer::tackle, &IInputController::Tackle},
    {&UIBattleControllsContainer::buttonToggleWeapon, &IInputController::ToggleWeapon},
};

}  // namespace

// Plays a battle with the controls on its screen, once they are there: by fingers, by keys and by the mouse.
class InputController final : public BaseGameObject, public IInputController {
 public:
  static constexpr int Order = -2;  // before other components, which need this frame's input

  void ChangeStateControls(bool isActive) override {
    m_isOn = isActive;
    if (isActive) return;
    LetGo();
    eFireChangeState.Raise(false, false);
  }

  void SetLookBlocker(LookBlocker blocker, bool value) override {
    const auto bit = static_cast<std::uint8_t>(blocker);
    m_lookBlockers = static_cast<std::uint8_t>(value ? m_lookBlockers | bit : m_lookBlockers & ~bit);
  }

  Vec2 GetMoveAccel() const override {
    if (!m_initialized || !MayAct()) return Vec2(0);
    return m_desktop.MoveAxis() != Vec2(0) ? m_desktop.MoveAxis() : m_touch->MoveAxis();
  }

  float GetAngleMove() const override { return Angle({0, 1, 0}, Vec3(GetMoveAccel(), 0)); }

  Vec3 GetViewRotation() const override {
    if (!m_initialized || !m_isOn || m_lookBlockers) return Vec3(0);
    constexpr float Way = 720;  // pixels that the mouse moves for a turn by cameraSensX or cameraSensY, on every screen
    const DesktopSettingsData& mouse = m_inputSettings->desktopSettings;
    const Vec2 turn = m_desktop.MouseMove() / Way * Vec2(mouse.cameraSensX, mouse.cameraSensY);
    return m_touch->RotationAxis() + Vec3(-turn.y, turn.x, 0);
  }

  Vec3 GetViewWithoutChange() const override { return m_initialized ? m_touch->RotationNormal() : Vec3(0); }

  bool GetJumping() const override { return m_jumps; }

  bool IsActiveMoveFinger() const override {
    return m_initialized && m_isOn && m_controls.joystick && m_controls.joystick->ContainsPointer();
  }

  bool IsActiveCamFinger() const override { return m_initialized && m_touch->CameraFingerId() >= 0; }

  bool IsCameraFingerOverButton() const override {
    if (!IsActiveCamFinger()) return false;
    const int finger = m_touch->CameraFingerId();
    if (PointerModule::Current().IsOverUi(finger)) return true;
    const Touch* touch = Input::Current().FindTouch(finger);
    return touch && (touch->phase == TouchPhase::Ended || touch->phase == TouchPhase::Canceled);
  }

  bool IsDragingRight() const override {
    return m_initialized && (m_touch->IsDraging() || m_desktop.MouseMove() != Vec2(0));
  }

  bool IsDropCameraControl() const override {
    return m_initialized && m_isOn && !IsActiveCamFinger() && !Input::Current().cursorLocked;
  }

  float GetCameraRotationSpeed() const override {
    return m_initialized && m_isOn && !m_lookBlockers ? m_touch->RotationSpeed() : 0;
  }

  bool IsAimHeld() const override { return MayAct() && Plays() && m_desktop.Aims(); }

  bool IsPlayedByKeys() const override { return m_isPlayedByKeys; }

  void OnCreate() override {
    auto& controllers = ControllersManager::Instance();
    controllers.AddController(this);
    Broadcaster::On<UIPageStateChanged>() += {this, &InputController::OnPageChanged};
    Broadcaster::On<BattleStarted>() += {this, &InputController::TakeHeld};
    controllers.GetControllerOrWait<IBattleControls>({this, &InputController::OnControls});
    Input::Current().touchesMoveMouse = false;
  }

  void OnFrame() override {
    const bool plays = Plays();
    Input& hands = Input::Current();
    // Whoever falls still fires: that mustn't click on another window. A cursor that was free before stays free.
    hands.cursorFenced = !m_isOn && (hands.cursorLocked || hands.cursorFenced);
    HoldMouse(plays);
    if (!m_initialized) return;
    m_touch->OnGameUIActivated(plays);
    m_touch->Update();
    if (!m_isOn) return;
    if (plays) {
      m_desktop.Update(m_controls);
      NoticeHands();
    } else {
      LetGo();  // a dialog is under the fingers now
    }
    m_jumps = std::exchange(m_wantsJump, false);
  }

  void OnPause(bool paused) override {
    if (!paused || !m_initialized) return;
    m_touch->ResetInput();  // else fingers that lift during the pause would seem to stay down
    LetGo();
  }

  void OnDisable() override {
    HoldMouse(false);
    Input::Current().cursorFenced = false;
  }

  static void Fields(auto&& field) { field(Names<&InputController::m_inputSettings>); }

 private:
  void OnControls(Ref<IBattleControls> controls) {
    m_controls = controls->Container();
    m_touch = std::make_unique<MobileInputController>(m_inputSettings);
    m_touch->InsertUIControls(m_controls);
    m_touch->TackleAction += By(this, [this] {
      if (MayAct()) Tackle.Raise();
    });
    Bind();
    m_initialized = true;
  }

  void Bind() {
    for (const Click& click : Clicks) {
      (m_controls.*click.button)->eventStartClick += By(this, [this, event = click.event] {
        if (MayAct()) (this->*event).Raise();
      });
    }
    for (const Ref<UIButtonController>& fire : {m_controls.buttonFire, m_controls.buttonFire2}) {
      fire->eventStartClick += By(this, [this] {
        if (MayAct()) eFireChangeState.Raise(true, false);
      });
      fire->eventPress += {this, &InputController::OnFire};
    }
    m_controls.buttonJump->eventStartClick += {this, [this] { m_wantsJump = MayAct(); }};
    m_controls.buttonGrenade->eventPress += {this, &InputController::OnAbility};
  }

  void OnPageChanged(const UIPageStateChanged& change) {
    if (change.page.Type() == PageType::BattleControls) m_isPageShown = change.isShown;
  }

  // Whoever lifts one of two thumbs still fires with the other.
  void OnFire() {
    const bool isHeld = m_controls.buttonFire->IsPressed() || m_controls.buttonFire2->IsPressed();
    if (MayAct()) eFireChangeState.Raise(false, isHeld);
  }

  void OnAbility(bool held) {
    if (MayAct()) eAbility.Raise(held);
  }

  // Heeds buttons that were pressed a moment before the battle began, and are still held.
  void TakeHeld() {
    if (!m_initialized || !MayAct()) return;
    OnFire();
    if (m_controls.buttonZoom->IsPressed()) eAim.Raise();
    if (m_controls.buttonGrenade->IsPressed()) OnAbility(true);
  }

  // While the battle hasn't begun, the player can only look around.
  bool MayAct() const { return m_isOn && !IsBattleAwaited(); }

  // Whether the controls are on and shown, and no dialog covers them.
  bool Plays() const {
    if (!m_initialized || !m_isOn || !m_isPageShown || !m_controls.battlePage) return false;
    const Ref<IGuiManager> gui = m_guiManager.instance();
    return !(gui && gui->ModalWindowOpened());
  }

  void NoticeHands() {
    if (m_desktop.HasStoppedAiming()) eAimEnd.Raise();
    const bool hasFinger = std::ranges::any_of(Input::Current().Touches(),
                                               [](const Touch& touch) { return touch.phase == TouchPhase::Began; });
    const bool byKeys = !hasFinger && (m_isPlayedByKeys || m_desktop.IsUsed());
    if (std::exchange(m_isPlayedByKeys, byKeys) != byKeys) PlayedByKeys.Raise(byKeys);
  }

  // A held mouse can't leave the window, and its button doesn't act as a finger.
  void HoldMouse(bool hold) {
    Input::Current().cursorLocked = hold;
    Input::Current().mouseTouches = !hold;
  }

  // Releases all buttons that are held.
  void LetGo() {
    if (!m_initialized) return;
    m_desktop.Release(m_controls);
    m_jumps = m_wantsJump = false;
    for (const Ref<UIButtonController>& button :
         {m_controls.buttonFire, m_controls.buttonFire2, m_controls.buttonGrenade})
      if (button) button->Release();
  }

  Ref<InputSettingsContainer> m_inputSettings;
  LazyInjection<IGuiManager> m_guiManager;
  std::unique_ptr<MobileInputController> m_touch;
  DesktopInputController m_desktop;
  UIBattleControllsContainer m_controls;
  bool m_initialized = false, m_isOn = true, m_isPageShown = true;
  std::uint8_t m_lookBlockers = 0;
  bool m_jumps = false, m_wantsJump = false, m_isPlayedByKeys = !Device::Current().hasTouchScreen;
};

static const Registered<InputController> registered;

}  // namespace game
