#include "game/lobby/LobbyInputController.h"

#include "engine/input/Input.h"
#include "game/data/players/InputSettingsContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Bus.h"
#include "game/gui/widgets/PageModel.h"
#include "game/input/MobileInputController.h"
#include "game/lobby/LobbyScreen.h"

namespace game {

LobbyInputController::LobbyInputController() = default;
LobbyInputController::~LobbyInputController() = default;

void LobbyInputController::OnCreate() {
  ControllersManager::Instance().AddController(this);
  Bus::On<PageChanged>() += {this, &LobbyInputController::OnPageChanged};
  Input::Current().touchesMoveMouse = false;
}

void LobbyInputController::OnStart() {
  m_mobileInput = std::make_unique<MobileInputController>(m_inputSettings);
  ChangeStateControls(true);
  WaitForScreen();
}

void LobbyInputController::WaitForScreen() {
  ControllersManager::Instance().GetControllerOrWait<LobbyScreen>({this, &LobbyInputController::OnScreen});
}

void LobbyInputController::OnScreen(Ref<LobbyScreen> screen) {
  m_screen = screen;
  m_mobileInput->InsertUIControls(screen->Controls());
  ChangeStateControls(true);
  m_initialized = true;
}

void LobbyInputController::ChangeStateControls(bool active) {
  m_currentController->ResetInput();
  m_currentController = active ? m_mobileInput.get() : static_cast<IInputLobbyWrapperController*>(&m_disabledInput);
}

void LobbyInputController::OnFrame() {
  if (!m_initialized) return;
  if (m_screen) return m_currentController->Update();
  m_initialized = false;
  WaitForScreen();
}

void LobbyInputController::OnPageChanged(const PageChanged& change) {
  if (change.page.Type() == PageType::Lobby) m_currentController->OnGameUIActivated(change.isShown);
}

Vec2 LobbyInputController::GetMoveAccel() const { return m_initialized ? m_currentController->MoveAxis() : Vec2(0); }

Vec3 LobbyInputController::GetViewRotation() const { return m_currentController->RotationAxis(); }

static const Registered<LobbyInputController> registered;

}  // namespace game
