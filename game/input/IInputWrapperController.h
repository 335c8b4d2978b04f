#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

class Joystick;

struct UIControlsContainer {  // what the lobby's screen offers to play with
  Ref<Joystick> joystick;
  static void Fields(auto&& field) { field(Names<&UIControlsContainer::joystick>); }
};

// One way to play: by touch, or not at all.
struct IInputWrapperController {
  virtual ~IInputWrapperController() = default;
  virtual Vec2 MoveAxis() const = 0;
  virtual Vec3 RotationAxis() const = 0;            // how far the view turned in this frame: up, sideways
  virtual void Update() = 0;                        // each frame
  virtual void ResetInput() = 0;                    // as if all fingers had been lifted
  virtual void OnGameUIActivated(bool active) = 0;  // the page with the controls is seen, or isn't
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
