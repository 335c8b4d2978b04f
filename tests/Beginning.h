/*
 * Measures a battle's beginning from the local player's side. Watch() adds the frame's time to
 * several totals, so it must be called exactly once a frame, and Tell() puts them into words.
 * While the battle, its mode or the player is missing, or he is still loading, Watch() resets
 * everything, so one object can serve several battles in turn. After his death the totals stand
 * still until such a reset.
 */
#pragma once
#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/tools/Format.h"
#include "game/player/records/RoomPlayerFlags.h"

namespace game {

// For tests: how a battle begins for somebody who touches nothing, from when the loading picture goes until he dies.
class Beginning {
 public:
  void Watch() {  // each frame
    const auto hub = FindController<IBattleSceneController>();
    const auto mode = FindController<IBattleModeController>();
    const Ref<PlayerModel> me = hub && mode ? hub->MyPlayer() : nullptr;
    if (!me || PlayerLoadingExtention::IsLoading(Room::Current().Me())) return void(*this = {});
    m_isOver |= me->Controller->IsDead();
    if (m_isOver) return;
    const Vec3 place = me->PlayerTransform->Position();
    // The longest way between two frames, not the sum. On the first frame m_place is still zero,
    // and the distance from there would pass for a throw.
    if (m_seconds > 0) m_leap = std::max(m_leap, glm::distance(place, m_place));
    m_place = place;
    m_seconds += Clock::FrameTime();
    // Being seen counts only before the battle starts; afterwards the time goes to m_fought.
    if (mode->IsStartBattle()) {
      m_fought += Clock::FrameTime();
    } else if (std::ranges::any_of(hub->OtherPlayerModels(),
                                   [&](const auto& other) { return AreInSight(*me, *other); })) {
      m_seen += Clock::FrameTime();
    }
    const auto isInMe = [place](const Ref<PlayerModel>& other) {
      constexpr float Inside = 0.5f;  // metres
      return !other->Controller->IsDead() && glm::distance(other->PlayerTransform->Position(), place) < Inside;
    };
    if (std::ranges::any_of(hub->OtherPlayerModels(), isInMe)) m_shared += Clock::FrameTime();
  }

  // "4.5 s, 0.2 in somebody, 0.0 in an opponent's sight, thrown 12.5 m, fallen after 4.1 s": 0.0 if he lives
  std::string Tell() const {
    return Format("{0:F1} s, {1:F1} in somebody, {2:F1} in an opponent's sight, thrown {3:F1} m, fallen after {4:F1} s",
                  m_seconds, m_shared, m_seen, m_leap, m_isOver ? m_fought : 0);
  }

 private:
  // Looks from 0.7 above one position to 0.7 above the other. Only the "Level" layer blocks the
  // view, so other players don't.
  static bool AreInSight(const PlayerModel& me, const PlayerModel& other) {
    const Vec3 toEyes{0, 0.7f, 0};
    return AreOpponents(me, other) && !other.Controller->IsDead() &&
           !Physics::CastLine(me.PlayerTransform->Position() + toEyes, other.PlayerTransform->Position() + toEyes,
                              Layers::GetLayerMasks({"Level"}));
  }

  Vec3 m_place{0};
  float m_seconds = 0, m_shared = 0, m_seen = 0, m_leap = 0, m_fought = 0;
  bool m_isOver = false;
};

}  // namespace game
