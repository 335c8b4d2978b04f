#pragma once
#include <map>

#include "game/meta/EquippedObjects.h"

namespace game {

struct LocalPlayerMoved;
struct LocalPlayerJumped;
struct LocalPlayerAssistsSomebody;
struct KillLocalEnemy;
struct LocalDamageMessageSended;

// Tells the server what the player does, from the broadcaster. The server decides what counts.
class DailyTasksEventAggregator final : public Tracked {
 public:
  DailyTasksEventAggregator();

 private:
  void OnDealedDamage(const LocalDamageMessageSended& hit);
  void OnKillEnemy(const KillLocalEnemy& kill);
  void OnAssist(const LocalPlayerAssistsSomebody& kill);
  void OnJump(const LocalPlayerJumped& jump);
  void OnMove(const LocalPlayerMoved& move);
  void SendDamage();

  std::map<WeaponSlotType, int> m_cachedDamage;  // not yet told
  double m_nextDamageSend = 0;                   // on the real clock
  float m_currentMoveDistance = 0;
};

}  // namespace game
