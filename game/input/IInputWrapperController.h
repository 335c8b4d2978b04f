#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

class Joystick;

struct UIControlsContainer {  // the controls of the lobby's screen
  Ref<Joystick> joystick;
  static void Fields(auto&& field) { field(Names<&UIControlsContainer::joystick>); }
};

// A way to control the player, like by touch.
struct IInputWrapperController {
  virtual ~IInputWrapperController() = default;
  virtual Vec2 MoveAxis() const = 0;
  virtual Vec3 RotationAxis() const = 0;            // this frame's turn, before the player's sensitivity: pitch, yaw
  virtual void Update() = 0;                        // called in each frame
  virtual void ResetInput() = 0;                    // as if all fingers were lifted
  virtual void OnGameUIActivated(bool active) = 0;  // active: the controls are shown
};

struct IInputLobbyWrapperController : IInputWrapperController {
  virtual void InsertUIControls(const UIControlsContainer&) = 0;
};

struct DisabledInputController final : IInputLobbyWrapperController {
  Vec2 MoveAxis() const override { return Vec2(0); }
  Vec3 RotationAxis() const override { return Vec3(0); }
  void Update() override {}
  void ResetInput() override {}
  void OnGameUIActivated(bool) override {}
  void InsertUIControls(const UIControlsContainer&) override {}
};

}  // namespace game
