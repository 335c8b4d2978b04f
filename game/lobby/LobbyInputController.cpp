#include <memory>

#include "engine/input/Input.h"
#include "game/data/players/InputSettingsContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/widgets/PageModel.h"
#include "game/input/MobileInputController.h"
#include "game/lobby/ILobbyInputController.h"
#include "game/lobby/LobbyScreen.h"

namespace game {
namespace {

// Takes what the player does with the controls of whatever lobby screen is open.
class LobbyInputController final : public BaseGameObject, public ILobbyInputController {
 public:
  Vec2 GetMoveAccel() const override { return m_initialized ? m_currentController->MoveAxis() : Vec2(0); }
  Vec3 GetViewRotation() const override { return m_currentController->RotationAxis(); }
  void ChangeStateControls(bool active) {
    m_currentController->ResetInput();
    m_currentController = active ? m_mobileInput.get() : static_cast<IInputLobbyWrapperController*>(&m_disabledInput);
  }

  void OnCreate() override {
    ControllersManager::Instance().AddController(this);
    Broadcaster::On<UIPageStateChanged>() += {this, &LobbyInputController::OnPageChanged};
    Input::Current().touchesMoveMouse = false;
  }
  void OnStart() override {
    m_mobileInput = std::make_unique<MobileInputController>(m_inputSettings);
    ChangeStateControls(true);
    WaitForScreen();
  }
  void OnFrame() override {
    if (!m_initialized) return;
    if (m_screen) return m_currentController->Update();
    m_initialized = false;
    WaitForScreen();
  }
  static void Fields(auto&& field) { field(Names<&LobbyInputController::m_inputSettings>); }

 private:
  void WaitForScreen() {
    ControllersManager::Instance().GetControllerOrWait<LobbyScreen>({this, &LobbyInputController::OnScreen});
  }
  void OnScreen(Ref<LobbyScreen> screen) {
    m_screen = screen;
    ChangeStateControls(true);
    m_mobileInput->InsertUIControls(screen->Controls());
    m_initialized = true;
  }
  void OnPageChanged(const UIPageStateChanged& change) {
    if (change.page.Type() == PageType::Lobby) m_currentController->OnGameUIActivated(change.isShown);
  }

  Ref<InputSettingsContainer> m_inputSettings;
  std::unique_ptr<MobileInputController> m_mobileInput;
  DisabledInputController m_disabledInput;
  IInputLobbyWrapperController* m_currentController = &m_disabledInput;
  Ref<LobbyScreen> m_screen;
  bool m_initialized = false;  // the screen's controls are in use
};
const Registered<LobbyInputController> registered;

}  // namespace
}  // namespace game
