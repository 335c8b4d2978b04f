#pragma once
#include "engine/core/Event.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// A frame's steps as events. Listeners are called in the order of listening; once one throws, the rest are skipped.
struct IUpdateManager {
  virtual ~IUpdateManager() = default;
  Event<> UpdateEvt;       // each frame
  Event<> FixedUpdateEvt;  // each physics step
  Event<> LateUpdateEvt;   // each frame, after OnFrame, routines and animation
  Event<> QuitEvt;         // the game ends
};

// Runs before all components without an Order of their own.
class UpdateManager final : public BaseGameObject, public IUpdateManager {
 public:
  static IUpdateManager& Instance();  // makes it if there is none yet
  static constexpr int Order = -1;

  void OnCreate() override;
  void OnStep() override { FixedUpdateEvt.Raise(); }
  void OnFrame() override { UpdateEvt.Raise(); }
  void OnLateFrame() override { LateUpdateEvt.Raise(); }
  void OnQuit() override { QuitEvt.Raise(); }
};

}  // namespace game
