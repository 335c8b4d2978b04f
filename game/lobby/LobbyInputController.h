#pragma once
#include <memory>
#include "game/foundation/BaseGameObject.h"
#include "game/input/IInputWrapperController.h"
#include "game/lobby/ILobbyInputController.h"

namespace game {

struct InputSettingsContainer;
class LobbyScreen;
class MobileInputController;
struct PageChanged;

// Plays with the controls of whatever lobby screen is there.
class LobbyInputController final : public BaseGameObject, public ILobbyInputController {
 public:
  LobbyInputController();
  ~LobbyInputController() override;

  Vec2 GetMoveAccel() const override;
  Vec3 GetViewRotation() const override;
  void ChangeStateControls(bool active);

  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&LobbyInputController::m_inputSettings>); }

 private:
  void WaitForScreen();
  void OnScreen(Ref<LobbyScreen> screen);
  void OnPageChanged(const PageChanged& change);

  Ref<InputSettingsContainer> m_inputSettings;
  std::unique_ptr<MobileInputController> m_mobileInput;
  DisabledInputController m_disabledInput;
  IInputLobbyWrapperController* m_currentController = &m_disabledInput;
  Ref<LobbyScreen> m_screen;
  bool m_initialized = false;  // the screen's controls are in use
};

}  // namespace game
