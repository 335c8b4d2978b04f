#pragma once
#include <map>

#include "game/meta/EquippedObjects.h"

namespace game {

struct LocalPlayerMoved;
struct LocalPlayerJumped;
struct LocalPlayerAssistsSomebody;
struct KillLocalEnemy;
struct LocalDamageMessageSended;

// Listens to the broadcaster for what the player does, and tells the server, which decides what counts.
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

  std::map<WeaponSlotType, int> m_cachedDamage;  // damage that the server hasn't been told yet
  double m_nextDamageSend = 0;                   // when the server is told next, by the real clock
  float m_currentMoveDistance = 0;
};

}  // namespace game
