#include "game/meta/rewards/DailyTasksEventAggregator.h"

#include "engine/assets/Json.h"
#include "engine/core/Engine.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/server/Request.h"
#include "game/player/records/PlayerData.h"

namespace game {
namespace {

constexpr float MoveEventSendPeriod = 10;    // metres
constexpr double DamageEventSendPeriod = 1;  // seconds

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
  IBroadcaster& bus = Bus();
  bus.AddListener(BroadcasterEventCodes::LocalDamageMessageSended, {this, &T::OnDealedDamage});
  bus.AddListener(BroadcasterEventCodes::KillLocalEnemy, {this, &T::OnKillEnemy});
  bus.AddListener(BroadcasterEventCodes::LocalPlayerAssistsSomebody, {this, &T::OnAssist});
  bus.AddListener(BroadcasterEventCodes::LocalPlayerJumped, {this, &T::OnJump});
  bus.AddListener(BroadcasterEventCodes::LocalPlayerMoved, {this, &T::OnMove});
  UpdateManager::Instance().FixedUpdateEvt += {this, &T::SendDamage};
}

void DailyTasksEventAggregator::OnDealedDamage(EventParams hit) {
  const int damage = hit.Next<int>();
  const bool isCritical = hit.Next<bool>();
  const auto slot = hit.Next<WeaponSlotType>();
  if (isCritical) return game::SendDamage(slot, damage, true);
  m_cachedDamage[slot] += damage;
}

void DailyTasksEventAggregator::SendDamage() {
  if (Clock::RealNow() < m_nextDamageSend) return;
  m_nextDamageSend = Clock::RealNow() + DamageEventSendPeriod;
  for (const auto& [slot, damage] : std::exchange(m_cachedDamage, {})) game::SendDamage(slot, damage, false);
}

void DailyTasksEventAggregator::OnKillEnemy(EventParams kill) {
  const bool isMine = kill.Next<bool>();
  if (!isMine) return;  // but a bot's
  const auto report = kill.Next<PlayerKilledData>();
  Send(Action::Kill, "OnKillEnemy", {{"s", static_cast<int>(report.WeaponSlot)}, {"j", report.KillerJumped}});
}

void DailyTasksEventAggregator::OnAssist(EventParams kill) {
  const auto report = kill.FirstOf<PlayerKilledData>();
  Send(Action::Assist, "OnAssist", {{"s", static_cast<int>(report.WeaponSlot)}});
}

void DailyTasksEventAggregator::OnJump(EventParams jump) {
  const bool isTakeOff = jump.Next<bool>();
  if (!isTakeOff) Send(Action::Jump, "OnJump");
}

// At most one report for each movement; the rest is carried over.
void DailyTasksEventAggregator::OnMove(EventParams move) {
  m_currentMoveDistance += glm::length(move.Next<Vec3>());
  if (m_currentMoveDistance < MoveEventSendPeriod) return;
  m_currentMoveDistance -= MoveEventSendPeriod;
  Send(Action::Move, "OnMove", {{"l", static_cast<int>(MoveEventSendPeriod)}});
}

}  // namespace game
