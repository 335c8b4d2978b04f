#pragma once
#include <memory>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/TheGame.h"
#include "game/input/BattleControls.h"
#include "game/input/DesktopInputController.h"
#include "game/input/IInputController.h"

namespace game {

struct IGuiManager;
struct InputSettingsContainer;
class MobileInputController;
struct PageChanged;

// Plays a battle with the controls on its screen, once they are there: by fingers, by keys and by the mouse.
class InputController final : public BaseGameObject, public IInputController {
 public:
  static constexpr int Order = -2;  // whoever asks in this frame learns what happened in it

  InputController();
  ~InputController() override;

  void ChangeStateControls(bool isActive) override;
  void SetLookBlocker(LookBlocker blocker, bool value) override;

  Vec2 GetMoveAccel() const override;
  float GetAngleMove() const override;
  Vec3 GetViewRotation() const override;
  bool GetJumping() const override { return m_jumps; }
  bool IsActiveMoveFinger() const override;
  bool IsActiveCamFinger() const override;
  bool IsCameraFingerOverButton() const override;
  bool IsDragingRight() const override;
  bool IsDropCameraControl() const override;
  float GetCameraRotationSpeed() const override;

  void OnCreate() override;
  void OnFrame() override;
  void OnPause(bool) override;
  void OnDisable() override;
  static void Fields(auto&& field) { field(Names<&InputController::m_inputSettings>); }

 private:
  void OnControls(Ref<IBattleControls> controls);
  void Bind();
  void OnPageChanged(const PageChanged& change);
  void OnFire(bool held);
  void OnAbility(bool held);
  bool Plays() const;
  void NoticeHands();
  void HoldMouse(bool hold);
  void LetGo();

  Ref<InputSettingsContainer> m_inputSettings;
  LazyInjection<IGuiManager> m_guiManager;
  std::unique_ptr<MobileInputController> m_touch;
  DesktopInputController m_desktop;
  UIBattleControllsContainer m_controls;
  bool m_initialized = false, m_isOn = true, m_isPageShown = true;
  std::uint8_t m_lookBlockers = 0;
  bool m_jumps = false, m_wantsJump = false, m_isPlayedByKeys = false;
};

}  // namespace game
