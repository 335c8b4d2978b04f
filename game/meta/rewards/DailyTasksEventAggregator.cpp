/*
 * Tells the server what the local player does in battle, as player_event commands with a small
 * JSON object. Broadcaster events drive the handlers: kills, assists, jumps and critical hits go
 * out at once. Other damage is summed for each weapon slot until the fixed update sends it, and
 * movement is summed until it fills a report.
 */
#include "game/meta/rewards/DailyTasksEventAggregator.h"

#include "engine/assets/Json.h"
#include "engine/core/Engine.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/server/Request.h"
#include "game/player/records/PlayerData.h"

namespace game {
namespace {

constexpr float MoveEventSendPeriod = 10;    // metres
constexpr double DamageEventSendPeriod = 1;  // seconds

// The value's number is sent as "t", from Damage = 0 to Move = 4, so reordering would change what
// the server reads.
enum class Action { Damage, Kill, Assist, Jump, Move };

void Send(Action action, std::string_view name, Json details = Json::object()) {
  Json deed = {{"t", static_cast<int>(action)}};
  deed.update(details);
  const std::string json = deed.dump();
  CinderLog::Log("[Daily Tasks] {0}: {1}", name, json);
  ClientServerController::Request().Command(ClientServerCommands::player_event, json);
}

void SendDamage(WeaponSlotType slot, int damage, bool isCritical) {
  Send(Action::Damage, "OnDealedDamage", {{"s", static_cast<int>(slot)}, {"d", damage}, {"h", isCritical}});
}

}  // namespace

DailyTasksEventAggregator::DailyTasksEventAggregator() {
  using T = DailyTasksEventAggregator;
  Broadcaster::On<LocalDamageMessageSended>() += {this, &T::OnDealedDamage};
  Broadcaster::On<KillLocalEnemy>() += {this, &T::OnKillEnemy};
  Broadcaster::On<LocalPlayerAssistsSomebody>() += {this, &T::OnAssist};
  Broadcaster::On<LocalPlayerJumped>() += {this, &T::OnJump};
  Broadcaster::On<LocalPlayerMoved>() += {this, &T::OnMove};
  UpdateManager::Instance().FixedUpdateEvt += {this, &T::SendDamage};
}

void DailyTasksEventAggregator::OnDealedDamage(const LocalDamageMessageSended& hit) {
  // A critical hit goes alone to keep its own "h"; others merge, so hits of 20 and 30 from one
  // slot become one 50. The game:: is needed because the member SendDamage hides the free
  // function.
  if (hit.isCritical) return game::SendDamage(hit.slot, hit.damage, true);
  m_cachedDamage[hit.slot] += hit.damage;
}

void DailyTasksEventAggregator::SendDamage() {
  if (Clock::RealNow() < m_nextDamageSend) return;
  m_nextDamageSend = Clock::RealNow() + DamageEventSendPeriod;
  // Empties the map as it takes the sums, so that damage is sent once; an empty map sends nothing.
  for (const auto& [slot, damage] : std::exchange(m_cachedDamage, {})) game::SendDamage(slot, damage, false);
}

void DailyTasksEventAggregator::OnKillEnemy(const KillLocalEnemy& kill) {
  if (!kill.isMine) return;  // a bot's kill
  const int slot = static_cast<int>(kill.report.WeaponSlot);
  Send(Action::Kill, "OnKillEnemy", {{"s", slot}, {"j", kill.report.KillerJumped}});
}

void DailyTasksEventAggregator::OnAssist(const LocalPlayerAssistsSomebody& kill) {
  Send(Action::Assist, "OnAssist", {{"s", static_cast<int>(kill.report.WeaponSlot)}});
}

void DailyTasksEventAggregator::OnJump(const LocalPlayerJumped& jump) {
  if (!jump.isTakeOff) Send(Action::Jump, "OnJump");
}

// Sends at most one report for each movement; the rest of its length counts for the next report.
void DailyTasksEventAggregator::OnMove(const LocalPlayerMoved& move) {
  m_currentMoveDistance += glm::length(move.way);
  // From 9, a move of 4 gives 13: one report goes out and 3 stay. A move of 25 from 0 also sends
  // one and leaves 15.
  if (m_currentMoveDistance < MoveEventSendPeriod) return;
  m_currentMoveDistance -= MoveEventSendPeriod;
  Send(Action::Move, "OnMove", {{"l", static_cast<int>(MoveEventSendPeriod)}});
}

}  // namespace game
