#include "game/battle/PlaceChoice.h"

#include <algorithm>
#include <numeric>

#include "engine/core/Random.h"
#include "engine/net/NetObject.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/ModeData.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/records/RoomPlayerFlags.h"
#include "game/session/IConnectionController.h"
#include "game/session/room/PhotonTransformViewCustom.h"

namespace game {
namespace {

using Places = RespawnsCollection::Places;

GameModeType Mode() { return FindController<IBattleModeController>()->CurrentMode(); }
bool IsOn() { return FindController<IBattleModeController>()->IsStartBattle(); }
std::vector<Ref<PlayerModel>> Everybody() { return FindController<IBattleSceneController>()->AllPlayerModels(); }

// The player's places in an order that is random, but the same on all clients. Each room begins with its own
// order, and a battle changes it every ten seconds.
Places PlacesFor(const PlayerModel& player) {
  constexpr float Lasting = 10, Longest = 1e6f;  // seconds; Longest: a limit for the cast to int below
  const auto all = FindController<RespawnsCollection>();
  Places places = all ? all->For(player, Mode()) : Places();
  const std::string& room = Room::Current().Name();
  const float left = std::clamp(FindController<IBattleModeController>()->TimeToEnd(), 0.0f, Longest);
  const int deal = IsOn() ? static_cast<int>(left / Lasting) : std::accumulate(room.begin(), room.end(), 0);
  engine::Random(static_cast<std::uint64_t>(deal)).Shuffle(places);
  return places;
}

// People on the player's side who entered the room earlier, in that order. For a bot: all people on its side.
std::vector<Ref<RoomPlayer>> PeopleBefore(const PlayerModel& player) {
  std::vector<Ref<RoomPlayer>> people = Room::Current().Players();
  std::erase_if(people, [&](const Ref<RoomPlayer>& person) {
    return (player.IsPlayer && person->actor >= player.PhotonView->Owner()) ||
           (HasTeams() && PlayerTeamExtention::GetTeam(*person) != player.Team);
  });
  return people;
}

// The number by which a person chooses a place: the same on all clients, and kept when somebody leaves.
std::size_t TurnOf(Actor person) { return static_cast<std::size_t>(std::max(person.number - 1, 0)); }

std::size_t CountBotsBefore(const PlayerModel& bot) {
  return static_cast<std::size_t>(std::ranges::count_if(Everybody(), [&](const Ref<PlayerModel>& other) {
    return !other->IsPlayer && other->PhotonView->netId < bot.PhotonView->netId &&
           (!HasTeams() || other->Team == bot.Team);
  }));
}

bool IsComing(const RoomPlayer& person) {
  const auto body = FindController<IBattleSceneController>()->GetPlayerByPhoton(person.actor);
  return !body || body->IsDead() || !IsPlaced(*body->CurrentPlayerModel());
}

// If two players come back to life at the same place at once, one has to move: this tells whether it is `player`. Bots
// make room for people, otherwise whoever entered the room later. Nobody moves for somebody who is only running past.
bool CameBackBefore(const PlayerModel& other, const PlayerModel& player) {
  const auto rank = [](const PlayerModel& each) { return std::pair(!each.IsPlayer, each.PhotonView->netId); };
  return HasJustComeBack(other) && rank(other) < rank(player);
}

// Whether `player` has to make room for `other`. Before the battle bots make room for people. Otherwise a player who is
// loading makes room for everybody who has loaded, and for those who entered the room earlier.
bool GoesBefore(const PlayerModel& other, const PlayerModel& player) {
  if (!IsOn() && other.IsPlayer != player.IsPlayer) return other.IsPlayer;
  if (HasJustComeBack(player)) return CameBackBefore(other, player);
  const Ref<RoomPlayer> owner = other.IsPlayer ? other.PhotonView->Controller() : nullptr;
  return !owner || !PlayerLoadingExtention::IsLoading(*owner) || other.PhotonView->netId < player.PhotonView->netId;
}

bool StandsInSomebody(const PlayerModel& player) {
  constexpr float Width = 1;  // metres
  return std::ranges::any_of(Everybody(), [&](const Ref<PlayerModel>& other) {
    return other != Ref(player) && IsPlaced(*other) && GoesBefore(*other, player) &&
           glm::distance(other->PlayerTransform->Position(), player.PlayerTransform->Position()) < Width;
  });
}

// Knows who stands where, and chooses among the places that are free.
class Dealer {
 public:
  Dealer(const PlayerModel& player, bool heedsBots) {
    for (const Ref<PlayerModel>& other : Everybody()) {
      if (!IsPlaced(*other) || (!other->IsPlayer && !heedsBots)) continue;
      m_crowd.push_back(other->PlayerTransform->Position());
      if (AreOpponents(*other, player) && !other->Controller->IsDead()) m_opponents.push_back(m_crowd.back());
    }
  }

  // The place number `turn` if it is safe, else another safe one. Null: no place is safe.
  Ref<RespawnController> Choose(const Places& from, std::size_t turn) const {
    if (from.empty()) return nullptr;
    if (const auto& own = from[turn % from.size()]; IsSafe(*own)) return own;
    Places safe;
    std::ranges::copy_if(from, std::back_inserter(safe), [this](const auto& place) { return IsSafe(*place); });
    return safe.empty() ? nullptr : safe[turn % safe.size()];
  }
  bool IsSafe(const RespawnController& place) const { return place.IsSafe(m_crowd, m_opponents); }
  Ref<RespawnController> ChooseAny(const Places& from) const { return ChooseRespawn(from, m_crowd, m_opponents); }

  void KeepFree(const RespawnController& place) {
    m_crowd.push_back(place.Object().Position());
    if (!HasTeams()) KeepOutOfSightOf(place);
  }
  void KeepOutOfSightOf(const RespawnController& place) { m_opponents.push_back(place.Object().Position()); }

 private:
  std::vector<Vec3> m_crowd;      // where somebody stands or is about to come
  std::vector<Vec3> m_opponents;  // where living opponents are, or may soon be
};

// The places that people who came earlier are about to take. Players who arrive at the same moment don't see each other
// yet, so each client works this out by the same rules: people choose in the order in which they came, and bots from
// the other end of the list. Before a battle people choose as if there were no bots, which then make room.
Places PlacesOfThoseBefore(const PlayerModel& player, const Places& places) {
  Dealer dealer(player, /*heedsBots=*/IsOn());
  Places theirs;
  for (const Ref<RoomPlayer>& person : PeopleBefore(player)) {
    const auto place = IsComing(*person) ? dealer.Choose(places, TurnOf(person->actor)) : nullptr;
    if (!place) continue;
    dealer.KeepFree(*place);
    theirs.push_back(place);
  }
  return theirs;
}

Dealer KeepingFree(const Places& theirs, const PlayerModel& player) {
  Dealer dealer(player, /*heedsBots=*/IsOn() || !player.IsPlayer);
  for (const auto& place : theirs) dealer.KeepFree(*place);
  return dealer;
}

// A place at which nobody stands or is about to come, and which no opponent sees. Null: there is none.
Ref<RespawnController> ChooseSafePlace(const PlayerModel& player, const Places& places, const Dealer& dealer) {
  if (places.empty()) return nullptr;
  return dealer.Choose(places, player.IsPlayer ? TurnOf(player.PhotonView->Owner())
                                               : places.size() - 1 - CountBotsBefore(player) % places.size());
}

}  // namespace

bool IsPlaced(const PlayerModel& player) {
  const auto place = player.Controller->Object().Find<PhotonTransformViewCustom>();
  return !place || place->IsPlaced();
}

bool HasJustComeBack(const PlayerModel& player) {
  const auto place = player.Controller->Object().Find<PhotonTransformViewCustom>();
  return place && place->HasJustComeBack();
}

Ref<RespawnController> ChoosePlace(const PlayerModel& player) {
  Places places = PlacesFor(player);
  const Dealer now = KeepingFree(PlacesOfThoseBefore(player, places), player);
  if (const auto safe = ChooseSafePlace(player, places, now)) return safe;
  if (!places.empty() && !HasTeams() && !IsForDevelopers(Mode())) {
    Dealer soon = now;
    for (const auto& place : places) soon.KeepOutOfSightOf(*place);  // an opponent who arrives now may begin there
    places = FindController<RespawnsCollection>()->OfAnyTeam();
    if (const auto apart = soon.ChooseAny(places); soon.IsSafe(*apart)) return apart;
  }
  const auto place = now.ChooseAny(places);
  const Dealer living = KeepingFree({}, player);
  if (!IsOn() || !place || living.IsSafe(*place)) return place;
  // Somebody stands at `place`, or an opponent sees it. Then a place that somebody else may be about to take is better:
  // if both come there, one of them makes room.
  return living.ChooseAny(places);
}

Ref<RespawnController> ChooseToGiveWay(const PlayerModel& player) {
  const auto isHere = [&](const auto& place) { return place->Has(*player.PlayerTransform); };
  if (StandsInSomebody(player)) {
    const auto place = ChoosePlace(player);
    return place && isHere(place) ? nullptr : place;  // null: no other place is free
  }
  if (player.IsPlayer || IsOn()) return nullptr;
  const Places places = PlacesFor(player), theirs = PlacesOfThoseBefore(player, places);
  if (std::ranges::none_of(theirs, isHere)) return nullptr;
  return ChooseSafePlace(player, places, KeepingFree(theirs, player));
}

}  // namespace game
