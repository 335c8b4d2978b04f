#include "game/player/Claims.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "engine/core/PlainText.h"
#include "engine/net/NetObject.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/abilities/WeaponActiveAbility.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/meta/IGameModel.h"
#include "game/player/records/PlayerData.h"

namespace game {
namespace {

// Limits how often a player may claim a deed: as often as it can be done, with room for claims that come late.
class Pace {
 public:
  bool Admit(double now, double interval) {
    if (m_due > now + Late) return false;
    m_due = std::max(m_due, now) + interval;
    return true;
  }

 private:
  double m_due = 0;
};

// What a player's client has claimed so far. A component beside the player, on every client.
struct Claims final : Component {
  Pace deaths, uses, ways;
  std::map<std::pair<WeaponSlotType, std::int32_t>, Pace> hits;  // by weapon and victim's network id; 0: all victims
  std::optional<Vec3> place;
  double useEnd = 0;
  int kills = 0, points = 0;  // points: for the player's team
};
const Registered<Claims> registered;

Claims& ClaimsOf(const IGamePlayerController& player) {
  return GameObjectExtensions::EnsureComponent<Claims>(player.Object());
}

}  // namespace

Ref<IGamePlayerController> PlayerOf(Actor actor) {
  const auto hub = FindController<IBattleSceneController>();
  return hub ? hub->GetPlayerByPhoton(actor) : nullptr;
}

Ref<IGamePlayerController> PlayerWith(std::int32_t netId) {
  const Ref<NetObject> view = NetObject::Find(netId);
  return view ? view->Object().Find<IGamePlayerController>() : nullptr;
}

bool MayHelp(const Caller& caller, const IGamePlayerController& player) {
  if (caller.controller) return true;
  const Ref<IGamePlayerController> helper = PlayerOf(caller.player);
  const Ref<PlayerModel> helped = player.CurrentPlayerModel();
  return helped && AbilityOf<IHealingAbility>(helper) && !AreOpponents(*helper->CurrentPlayerModel(), *helped);
}

bool IsNear(const IGamePlayerController& player, Vec3 place, float metres) {
  return glm::distance(player.Object().Position(), place) <= metres + Displacement;
}

// Refuses a player who keeps moving faster than `Fastest`. A single way may be of any length, and counts as `Late`
// seconds at most: a player who comes back to life may appear far away.
bool AdmitWay(const IGamePlayerController& player, double time, Vec3 place) {
  constexpr double Fastest = 10;  // metres a second, with dashes and jump pads
  Claims& claims = ClaimsOf(player);
  const double seconds = glm::distance(claims.place.value_or(place), place) / Fastest;
  if (!claims.ways.Admit(time, std::min(seconds, Late))) return false;
  claims.place = place;
  return true;
}

std::string ShownName(std::string_view name) {
  std::u32string letters = FromUtf8(name, static_cast<std::size_t>(Model().GameConfig().userNameMaxLength));
  std::erase_if(letters, [](char32_t letter) { return letter < U' '; });
  return ToUtf8(letters);
}

bool AdmitUse(const IGamePlayerController& player, double time, double seconds) {
  constexpr double Quicker = 3;  // time and damage together charge an ability at most so many times as fast as time
  constexpr double Usual = 10;   // seconds between two uses of an ability that time doesn't charge
  const auto* ability = AbilityOf<ActiveAbility>(player);
  if (!ability) return false;
  Claims& claims = ClaimsOf(player);
  if (time <= claims.useEnd) return true;
  const double share = ability->PointsPerSecondPercent;
  if (!claims.uses.Admit(time, share > 0 ? 100 / share / Quicker : Usual)) return false;
  claims.useEnd = time + seconds;
  return true;
}

bool AdmitHit(const IGamePlayerController& player, WeaponSlotType slot, double time, double pause,
              std::int32_t victim) {
  return ClaimsOf(player).hits[{slot, victim}].Admit(time, pause);
}

bool AdmitDeath(const IGamePlayerController& player, double time, double respawnSeconds) {
  return ClaimsOf(player).deaths.Admit(time, respawnSeconds);
}

void NoteKill(const PlayerKilledData& kill) {
  std::set<std::int32_t> helpers{kill.KillerId};
  for (const AssistData& assistant : kill.Assistants) helpers.insert(assistant.AssistantId);
  helpers.erase(kill.VictimId);
  for (const std::int32_t id : helpers) {
    const Ref<IGamePlayerController> player = PlayerWith(id);
    if (!player) continue;
    Claims& claims = ClaimsOf(*player);
    ++claims.kills;
    claims.uses = {};  // the kill may have charged the player's ability
  }
}

int KillsOf(const IGamePlayerController& player) {
  const Ref<Claims> found = player.Object().Find<Claims>();
  return found ? found->kills : 0;
}

bool AdmitPoints(const IGamePlayerController& player, int points, int mostForKill) {
  Claims& claims = ClaimsOf(player);
  if (points < 0 || claims.points + points > claims.kills * mostForKill) return false;
  claims.points += points;
  return true;
}

}  // namespace game
