#pragma once
#include <string>
#include <vector>

#include "engine/core/Engine.h"
#include "tests/watch/Me.h"

namespace game {

// For tests: nobody begins a battle or another life beside an opponent who sees him, or in somebody; and who stands still
// there lives.
class BeginningWatch {
 public:
  std::vector<std::string> Faults() {
    constexpr float Inside = 0.5f, Sight = 30, SightInBattle = 10;  // metres: all places may be seen from somewhere
    const Ref<IGamePlayerController> me = LivingMe();
    const bool isAwaited = me && FindController<IBattleModeController>()->SecondsToStart() > 0;
    if (!me)
      return HasFallenAtOnce() ? std::vector<std::string>{"one falls before one has moved"}
                               : std::vector<std::string>();
    if (!std::exchange(m_lives, true) || isAwaited)
      m_begun = {.place = me->Object().Position(), .time = Clock::Now(), .isFirst = isAwaited};
    if (Clock::Now() > m_begun.time + 0.5) return {};
    std::vector<std::string> faults;
    for (const Ref<PlayerModel>& other : FindController<IBattleSceneController>()->OtherPlayerModels()) {
      const Ref<IGamePlayerController> player = other->Controller;
      if (!player || !player->IsInitialized() || player->IsDead()) continue;
      const float distance = glm::distance(player->Object().Position(), me->Object().Position());
      if (distance < Inside) faults.push_back("one begins in somebody");
      if (distance < (isAwaited ? Sight : SightInBattle) && player->IsEnemy() && player->IsVisible())
        faults.push_back("one begins in sight of an opponent");
    }
    return faults;
  }

 private:
  bool HasFallenAtOnce() {
    const auto me = FindController<IGamePlayerController>();
    if (!me || !me->IsDead()) return m_lives = m_hasFallen = false;
    if (!std::exchange(m_lives, false)) return m_hasFallen;
    const double patience = m_begun.isFirst ? 8 : 2.5;  // seconds: in battle nobody can be hurt as long
    const bool hasStood = glm::distance(me->Object().Position(), m_begun.place) < 1;
    return m_hasFallen = hasStood && Clock::Now() < m_begun.time + patience;
  }

  struct {
    Vec3 place{0};
    double time = 0;
    bool isFirst = false;  // life in this battle
  } m_begun;
  bool m_lives = false, m_hasFallen = false;
};

}  // namespace game
