#pragma once
#include "engine/core/Event.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// The game's heartbeat. Listeners are called in the order of listening; one that throws ends the list for that frame.
struct IUpdateManager {
  virtual ~IUpdateManager() = default;
  Event<> UpdateEvt;       // each frame; listeners are called UpdateNonBeh
  Event<> FixedUpdateEvt;  // each physics step
  Event<> LateUpdateEvt;   // after all per-frame work; listeners are called LateUpdateNonBeh
  Event<> QuitEvt;         // the game ends
};

// Runs ahead of all other components.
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
