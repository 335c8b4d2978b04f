#pragma once
#include <map>

#include "game/meta/EquippedObjects.h"

namespace game {

struct Moved;
struct Jumped;
struct KillAssisted;
struct EnemyKilled;
struct DamageDealt;

// Tells the server what the player does, from the event bus. The server decides what counts.
class DailyTasksEventAggregator final : public Tracked {
 public:
  DailyTasksEventAggregator();

 private:
  void OnDealedDamage(const DamageDealt& hit);
  void OnKillEnemy(const EnemyKilled& kill);
  void OnAssist(const KillAssisted& kill);
  void OnJump(const Jumped& jump);
  void OnMove(const Moved& move);
  void SendDamage();

  std::map<WeaponSlotType, int> m_cachedDamage;  // not yet told
  double m_nextDamageSend = 0;                   // on the real clock
  float m_currentMoveDistance = 0;
};

}  // namespace game
