#include <algorithm>
#include <map>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/net/Calls.h"
#include "engine/net/NetObject.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/Objectives.h"
#include "game/battle/score/ComboController.h"
#include "game/battle/score/IKillsController.h"
#include "game/battle/score/PointsController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/Claims.h"
#include "game/player/PlayerComponent.h"
#include "game/player/PlayerStateController.h"

namespace game {
namespace {

std::vector<Ref<IControlPoint>> Points() {
  const auto all = FindController<IControlPointCollection>();
  return all ? all->ControlPoints() : std::vector<Ref<IControlPoint>>();
}

// Knows whether a player holds a control point alone.
class PlayerPointCaptureController final : public PlayerComponent {
 public:
  // The player is the only one of its team at a point that belongs to its own team.
  bool LastPlayerInFriendZone() const {
    const Ref<IControlPoint> point = PointHeldAlone();
    return point && point->CurrentOwner() == Controller()->CurrentPlayerModel()->Team;
  }

  // The player is the only one of its team at a point that belongs to the other team.
  bool LastPlayerInEnemyZone() const {
    const Ref<IControlPoint> point = PointHeldAlone();
    return point && point->CurrentOwner() != Team::none &&
           point->CurrentOwner() != Controller()->CurrentPlayerModel()->Team;
  }

 private:
  Ref<IControlPoint> PointHeldAlone() const {
    const Ref<PlayerModel> me = Controller()->CurrentPlayerModel();
    for (const Ref<IControlPoint>& point : Points()) {
      if (point->IsInside(Object().Position()) && point->Crowd().Of(me->Team) == 1) return point;
    }
    return nullptr;
  }
};

bool Jumps(const IGamePlayerController& player) {
  using enum PlayerStateController::PlayerState;
  const Ref<PlayerStateController> state = player.StateController();
  return state && (state->CurrentState() == JumpPad || state->CurrentState() == Jumping);
}

bool Leads(const IGamePlayerController& player) {
  const StatPlayer& row = player.PointsController()->StatInfo();
  return row.position == 1 && row.kills > 0;
}

std::optional<WeaponType> TypeOf(const IEquippedObject& weapon) {
  const auto* preset = dynamic_cast<const IWeaponPreset*>(weapon.Preset().Get());
  return preset ? std::optional(preset->Type()) : std::nullopt;
}

class KillsController final : public PlayerComponent, public IKillsController, public NetCalls {
 public:
  void AddDamagePlayer(IGamePlayerController& damager, float share) override {
    constexpr std::size_t MaxSnapHits = 30;
    std::vector<RecordedHit>& hits = m_life.hitsBy[damager];
    if (hits.size() == MaxSnapHits) hits.erase(hits.begin());
    hits.push_back({Clock::Now(), share});
  }

  void AddPlayerKillInfo(IGamePlayerController& killer, IGamePlayerController& target) override {
    ++m_killsInfo[{killer.View()->netId, target.View()->netId}];
  }

  int GetPlayerKills(const IGamePlayerController& killer, const IGamePlayerController& target) const override {
    const auto found = m_killsInfo.find({killer.View()->netId, target.View()->netId});
    return found == m_killsInfo.end() ? 0 : found->second;
  }

  // The master decides for bots. So if this client is the master, and the killer or the victim is a bot, it also sends
  // the report to itself.
  void SendKill(const PlayerWasKilledEventData& kill, int damage) override {
    const Ref<IGamePlayerController> killer = kill.Killer ? kill.Killer : Me();
    const PlayerKilledData report{.KillerId = killer->View()->netId,
                                  .VictimId = Me()->View()->netId,
                                  .AttackInfo = AttackBits(kill),
                                  .WeaponSlot = kill.WeaponSlotType,
                                  .HpFromMax = damage,
                                  .KillData = kill.KillData,
                                  .Assistants = FindAssistants(killer),
                                  .DamageType = kill.DamageType,
                                  .KillerJumped = Jumps(*killer)};
    m_lastKiller = report.KillerId;
    m_life = {};
    FindController<IBattleModeController>()->SetFirstKill();
    const bool isForMe = Room::Current().IsMaster() && (killer->IsBotControl() || Me()->IsBotControl());
    if (!isForMe) NoteKill(report);
    killer->View()->Call<&KillsController::KillPlayerRPC>(isForMe ? To::All : To::Others, report.Serialize());
    Object().Find<game::PointsController>()->AddStat(&StatPlayer::deaths);
  }

  Routine InitializationImpl() override {
    co_await until([] { return FindController<IBattleSceneController>() && FindController<IBattleModeController>(); });
    m_combos.Init(FindController<IBattleSceneController>()->GetComboInfo(),
                  FindController<IBattleModeController>()->CurrentMode());
  }

  void OnPlayerInitialized() override {
    if (!Me()->IsCurrentPlayer()) return;
    for (const Ref<IControlPoint>& point : Points()) point->OwnerChanged += {this, &KillsController::OnOwnerChanged};
  }

  void ListCalls(Calls& calls) override { calls.On<From::Anybody, &KillsController::KillPlayerRPC>(); }

 private:
  struct Life {
    std::unordered_map<Ref<IGamePlayerController>, std::vector<RecordedHit>> hitsBy;  // oldest first
    std::vector<double> killTimes;
    int kills = 0;
  };

  Ref<IGamePlayerController> Me() const { return Object().Find<IGamePlayerController>(); }

  std::vector<AssistData> FindAssistants(const Ref<IGamePlayerController>& killer) const {
    constexpr double SaveDamageTime = 60;
    std::vector<AssistData> assistants;
    for (const auto& [damager, hits] : m_life.hitsBy) {
      if (!damager || damager == killer || damager == Me()) continue;
      if (Clock::Now() - hits.back().time > SaveDamageTime) continue;
      if (const ComboInfo* combo = m_combos.CheckAssistCombo(hits, Clock::Now())) {
        assistants.push_back({damager->View()->netId, static_cast<std::uint8_t>(combo->trigger)});
      }
    }
    return assistants;
  }

  std::uint8_t AttackBits(const PlayerWasKilledEventData& kill) const {
    using Data = PlayerKilledData;
    const std::vector<double>& times = m_life.killTimes;
    const bool isOnARoll = !times.empty() && m_combos.CheckCombobreaker(m_life.kills, Clock::Now() - times.back());
    int attack = isOnARoll ? Data::ComboBreaker : 0;
    if (kill.KillData.isHead) attack |= Data::Headshot;
    if (Leads(*Me())) attack |= Data::King;
    if (!FindController<IBattleModeController>()->IsFirstKill()) attack |= Data::FirstBlood;
    if (const auto points = Object().Find<PlayerPointCaptureController>()) {
      if (points->LastPlayerInEnemyZone()) attack |= Data::LastInEnemyZone;
      if (points->LastPlayerInFriendZone()) attack |= Data::LastInFriendZone;
    }
    return static_cast<std::uint8_t>(attack);
  }

  // Comes from the client that controls the victim, after this player has killed.
  void KillPlayerRPC(const Bytes& bytes, const Caller& caller) {
    const std::optional<PlayerKilledData> report = PlayerKilledData::Deserialize(bytes);
    const Ref<IGamePlayerController> dead = report ? PlayerWith(report->VictimId) : nullptr;
    const Ref<RoomPlayer> decides = dead ? dead->View()->Controller() : nullptr;
    const auto mode = FindController<IBattleModeController>();
    if (!mode || !decides || decides->actor != caller.player || report->KillerId != Me()->View()->netId) return;
    const Ref<PlayerModel> model = dead->CurrentPlayerModel();
    if (!AdmitDeath(*dead, caller.time, mode->RespawnTime(model ? model->Team : Team::none))) return;
    NoteKill(*report);
    mode->SetFirstKill();
    dead->KillsController()->PlayerKilled.Raise(*report);
    const bool isMineOrBots = Me()->IsCurrentPlayer() || Me()->IsBotControl();
    if (isMineOrBots && report->Suicide()) return;  // a suicide brings points only to players who have helped
    if (isMineOrBots) {
      AddPlayerKillInfo(*Me(), *dead);
      Broadcaster::Raise(KillLocalEnemy{Me()->IsCurrentPlayer(), *report});
      if (Me()->IsControlable()) CreditKill(*report);
    } else if (const Ref<PlayerModel> mine = FindController<IBattleSceneController>()->MyPlayer()) {
      mine->Controller->Object().Find<game::KillsController>()->CreditAssist(*report);
    }
  }

  void CreditKill(const PlayerKilledData& report) {
    const auto has = [&](PlayerKilledData::Attack bit) { return (report.AttackInfo & bit) != 0; };
    const Ref<PlayerModel> model = Me()->CurrentPlayerModel();
    const IEquippedObject* weapon = model ? model->Weapons.At(report.WeaponSlot) : nullptr;
    if (!weapon) return;
    m_life.killTimes.push_back(Clock::Now());
    const std::vector<ComboInfo>& combos =
        m_combos.ForKill({.weapon = TypeOf(*weapon),
                          .damage = report.HpFromMax,
                          .streak = ++m_life.kills,
                          .killTimes = m_life.killTimes,
                          .ofThisVictim = ++m_dominationKills[report.VictimId],
                          .isHeadshot = has(PlayerKilledData::Headshot),
                          .isFirstBlood = has(PlayerKilledData::FirstBlood),
                          .isRevenge = report.VictimId == m_lastKiller,
                          .isCombobreaker = has(PlayerKilledData::ComboBreaker),
                          .isKingslayer = has(PlayerKilledData::King),
                          .isLastInEnemyZone = has(PlayerKilledData::LastInEnemyZone),
                          .isLastInFriendZone = has(PlayerKilledData::LastInFriendZone)});
    if (report.VictimId == m_lastKiller) m_lastKiller = 0;
    Announce(combos);
    const auto points = Object().Find<game::PointsController>();
    points->AddPoints(combos, model->Team);
    points->AddStat(&StatPlayer::kills);
  }

  // Credits this client's player, if it has helped with somebody else's kill.
  void CreditAssist(const PlayerKilledData& report) {
    const auto mine = std::ranges::find(report.Assistants, Me()->View()->netId, &AssistData::AssistantId);
    if (mine == report.Assistants.end()) return;
    const ComboInfo* combo = m_combos.ForAssist(ComboType{mine->Combo});
    if (!combo) return;
    ComboInfoCalculated.Raise({*combo});
    const auto points = Object().Find<game::PointsController>();
    points->AddPoints({*combo}, Me()->CurrentPlayerModel()->Team);
    points->AddStat(&StatPlayer::assists);
    Broadcaster::Raise(LocalPlayerAssistsSomebody{report});
  }

  // Praises the local player for helping to take a control point. Only the team's score grows by it.
  void OnOwnerChanged(IControlPoint& point) {
    const bool isMine = point.Crowd().hasLocalPlayer && point.CurrentOwner() == Me()->CurrentPlayerModel()->Team;
    if (isMine) Announce(m_combos.ForCapture());
  }

  void Announce(const std::vector<ComboInfo>& combos) {
    ComboInfoCalculated.Raise(combos);
    if (Me()->IsCurrentPlayer()) Broadcaster::Raise(LocalPlayerComboMade{combos});
  }

  ComboController m_combos;
  Life m_life;
  std::map<std::int32_t, int> m_dominationKills;                     // kills in the whole battle, by the victim's id
  std::int32_t m_lastKiller = 0;                                     // network id; 0 once this player has taken revenge
  std::map<std::pair<std::int32_t, std::int32_t>, int> m_killsInfo;  // by killer and victim
};

const Registered<KillsController> registered;
const Registered<PlayerPointCaptureController> capture;

}  // namespace
}  // namespace game
