#pragma once
#include <map>

#include "game/foundation/events/EventParams.h"
#include "game/meta/EquippedObjects.h"

namespace game {

// Tells the server what the player does, from the event bus. The server decides what counts.
class DailyTasksEventAggregator final : public Tracked {
 public:
  DailyTasksEventAggregator();

 private:
  void OnDealedDamage(EventParams);
  void OnKillEnemy(EventParams);
  void OnAssist(EventParams);
  void OnJump(EventParams);
  void OnMove(EventParams);
  void SendDamage();

  std::map<WeaponSlotType, int> m_cachedDamage;  // not yet told
  double m_nextDamageSend = 0;                   // on the real clock
  float m_currentMoveDistance = 0;
};

}  // namespace game
