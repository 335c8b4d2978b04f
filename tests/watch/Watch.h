#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/ModeData.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/tools/Format.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/records/RoomPlayerFlags.h"
#include "game/session/ConnectionSceneCanvas.h"

namespace game {

// For tests: looks for faults of one kind that a player would notice.
class Watch : public Tracked {
 public:
  struct Fault {
    double patience = 0;  // seconds for which the fault may last before a player would wonder
    std::string sentence;
  };
  std::vector<Fault> FindFaults() {
    Look();
    return std::exchange(m_faults, {});
  }

 protected:
  virtual void Look() = 0;  // tells all that is wrong now
  // Tells a fault. The sentence must stay the same while the fault lasts: `patience` is counted for each sentence.
  template <class... Args> void Tell(double patience, const char* sentence, const Args&... args) {
    m_faults.push_back({patience, Format(sentence, args...)});
  }

 private:
  std::vector<Fault> m_faults;
};

// For tests: this client's player, while alive in a battle that is seen through their own eyes; else null. Also null in
// the scenes of developers, where anything can be.
inline Ref<IGamePlayerController> LivingMe() {
  const auto me = FindController<IGamePlayerController>();
  const auto mode = FindController<IBattleModeController>();
  const bool isSeen = me && me->Object().IsActive() && me->IsInitialized() && !me->IsDead() && mode &&
                      !mode->IsEndBattle() && !IsForDevelopers(mode->CurrentMode()) && me->CameraInfo() &&
                      !ConnectionSceneCanvas::Current();
  return isSeen ? me : nullptr;
}

}  // namespace game
