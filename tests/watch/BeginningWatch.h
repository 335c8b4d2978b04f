#pragma once
#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: nobody begins a battle in sight of an opponent, or any life in somebody; and who stands still there lives.
class BeginningWatch final : public Watch {
  void Look() override {
    const Ref<IGamePlayerController> me = LivingMe();
    if (!me) return WatchFall();
    const bool isAwaited = FindController<IBattleModeController>()->SecondsToStart() > 0;
    m_lives = true;
    // Not who comes later: meanwhile he has stood behind the loading picture.
    if (std::exchange(m_hasFallen, false) || isAwaited)
      m_begun = {.place = me->Object().Position(), .time = Clock::Now(), .isFirst = isAwaited};
    if (Clock::Now() < m_begun.time + 0.5) WatchOthers(*me, isAwaited);
  }

  void WatchOthers(const IGamePlayerController& me, bool isAwaited) {
    constexpr double Patience = 0.2;            // seconds
    constexpr float Inside = 0.5f, Sight = 30;  // metres
    for (const Ref<PlayerModel>& other : FindController<IBattleSceneController>()->OtherPlayerModels()) {
      const Ref<IGamePlayerController> player = other->Controller;
      if (!player || !player->IsInitialized() || player->IsDead()) continue;
      const float distance = glm::distance(player->Object().Position(), me.Object().Position());
      if (distance < Inside) Tell(Patience, "one begins in {0}", player->NickName());
      // In a battle that is on, opponents may have come to see all places.
      if (isAwaited && distance < Sight && player->IsEnemy() && player->IsVisible())
        Tell(Patience, "one begins in sight of {0}, an opponent", player->NickName());
    }
  }

  void WatchFall() {
    const auto me = FindController<IGamePlayerController>();
    m_hasFallen = me && me->IsDead();
    if (!std::exchange(m_lives, false) || !m_hasFallen) return;
    const double safe = m_begun.isFirst ? 8 : 2.5;  // seconds: in battle nobody can be hurt as long
    if (glm::distance(me->Object().Position(), m_begun.place) < 1 && Clock::Now() < m_begun.time + safe && IsInSight())
      Tell(0, "one falls before one has moved");
  }

  // Of an opponent. Whoever speaks for a test hits without seeing anybody.
  bool IsInSight() const {
    return std::ranges::any_of(FindController<IBattleSceneController>()->OtherPlayerModels(), [&](const auto& other) {
      const Ref<IGamePlayerController> player = other->Controller;
      return player && player->IsEnemy() &&
             !Physics::CastLine(player->Object().Position(), m_begun.place, Layers::GetLayerMasks({"Level"}));
    });
  }

  struct {
    Vec3 place{0};
    double time = 0;
    bool isFirst = false;  // life in this battle
  } m_begun;
  bool m_lives = false, m_hasFallen = false;
};

}  // namespace game
