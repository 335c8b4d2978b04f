#pragma once
#include <algorithm>

#include "engine/core/Engine.h"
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
    const Ref<PlayerModel> me = hub ? hub->MyPlayer() : nullptr;
    if (!me || PlayerLoadingExtention::IsLoading(Room::Current().Me())) return void(*this = {});
    m_isOver |= me->Controller->IsDead();
    if (m_isOver) return;
    const Vec3 place = me->PlayerTransform->Position();
    if (m_seconds > 0) m_leap = std::max(m_leap, glm::distance(place, m_place));
    m_place = place;
    m_seconds += Clock::FrameTime();
    const auto isInMe = [place](const Ref<PlayerModel>& other) {
      constexpr float Inside = 0.5f;  // metres
      return !other->Controller->IsDead() && glm::distance(other->PlayerTransform->Position(), place) < Inside;
    };
    if (std::ranges::any_of(hub->OtherPlayerModels(), isInMe)) m_shared += Clock::FrameTime();
  }

  // "4.5 s, 0.2 in somebody, thrown 12.5 m"
  std::string Tell() const {
    return Format("{0:F1} s, {1:F1} in somebody, thrown {2:F1} m", m_seconds, m_shared, m_leap);
  }

 private:
  Vec3 m_place{0};
  float m_seconds = 0, m_shared = 0, m_leap = 0;
  bool m_isOver = false;
};

}  // namespace game
