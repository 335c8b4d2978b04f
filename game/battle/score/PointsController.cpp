#include "game/battle/score/PointsController.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "engine/core/Engine.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/Claims.h"

namespace game {
namespace {

// Adds to a score, which keeps the narrow type in which it is sent.
template <class Number> void Add(Number& to, int amount) { to = static_cast<Number>(to + amount); }

// Names the room's property that keeps the points of a player who has left, but may come back. Every client sets it,
// but only the master does so for all. The others keep their own value in case they become the master.
std::string KeyOfPoints(const PlayerModel& player) {
  constexpr std::size_t Longest = 20;  // a client may claim an id of any length
  return "points of " + player.ID.substr(0, Longest);
}
int PointsBefore(const PlayerModel& player) {
  return Room::Current().Settings().properties.Get<std::int32_t>(KeyOfPoints(player));
}
void KeepPoints(const PlayerModel& player, int points) {
  Room::Current().SetProperties({{KeyOfPoints(player), points}});
}

Ref<IBattleSceneController> Scene() { return FindController<IBattleSceneController>(); }

}  // namespace

Routine PointsController::InitializationImpl() {
  co_await until([] { return bool(Scene()); });
}

void PointsController::OnPlayerInitialized() {
  m_row.PlayerModel = Controller()->CurrentPlayerModel();
  FieldsChanged.Raise();
  const int before = m_row.PlayerModel ? PointsBefore(*m_row.PlayerModel) : 0;
  if (before && Room::Current().IsMaster())
    KeepPoints(*m_row.PlayerModel, before);  // the previous master may have left before it shared them
}

void PointsController::AddPoints(const std::vector<ComboInfo>& combos, Team team) {
  int points = 0;
  for (const ComboInfo& combo : combos) points += combo.addedPoints;
  Add(m_row.points, points);
  Scene()->AddTeamScore(team, points);
  FieldsChanged.Raise();
}

// Only the client that controls the player adds the points. Others get them with the player's next state.
void PointsController::AddPoints(int points) {
  Controller()->View()->Call<&PointsController::UpdatePoints>(To::Controller, static_cast<std::int16_t>(points));
  Scene()->AddTeamScore(m_row.Team(), points);
}

void PointsController::UpdatePoints(std::int16_t points, const Caller& caller) {
  if (!(caller.controller || caller.master) || m_isFinal || points < 0 || m_row.points + points > MostPoints()) return;
  Add(m_row.points, points);
  FieldsChanged.Raise();
}

void PointsController::AddStat(std::uint8_t StatPlayer::*counter) {
  Add(m_row.*counter, 1);
  FieldsChanged.Raise();
}

void PointsController::Save(LocalPlayerSnapshot& to) const {
  to.Kills = m_row.kills;
  to.Score = m_row.points;
  to.Assists = m_row.assists;
  to.Deaths = m_row.deaths;
}

void PointsController::Restore(const LocalPlayerSnapshot& from) {
  m_row.kills = static_cast<std::uint8_t>(from.Kills);
  m_row.points = static_cast<std::int16_t>(from.Score);
  m_row.assists = static_cast<std::uint8_t>(from.Assists);
  m_row.deaths = static_cast<std::uint8_t>(from.Deaths);
  FieldsChanged.Raise();
}

void PointsController::ListCalls(Calls& calls) {
  calls.On<From::Master, &PointsController::SetStats, &PointsController::SetPoints>();
  calls.On<From::Anybody, &PointsController::UpdatePoints>();
}

void PointsController::SetStats(std::uint8_t deaths, std::uint8_t kills, std::uint8_t assists) {
  m_row.deaths = deaths;
  m_row.kills = kills;
  m_row.assists = assists;
  m_isFinal = true;
}

void PointsController::SetPoints(std::int32_t points) {
  m_row.points = static_cast<std::int16_t>(points);
  FieldsChanged.Raise();
}

void PointsController::WriteState(ByteWriter& to) {
  m_row.ping = static_cast<std::int16_t>(Room::Current().Ping());
  to.Put(m_row.points, m_row.kills, m_row.deaths, m_row.assists, m_row.ping);
}

// The most points that the player can have: those of an earlier visit, and the best pay for each kill since; 0 while
// the player is loading. No limit for players who were here before this client: it doesn't know their kills.
int PointsController::MostPoints() const {
  const Ref<PlayerModel> model = Controller()->CurrentPlayerModel();
  const auto player = Object().Find<IGamePlayerController>();
  if (!player || Controller()->View()->Owner() < Room::Current().Me().actor)
    return std::numeric_limits<std::int16_t>::max();
  if (!model) return 0;
  return PointsBefore(*model) + Scene()->GetComboInfo().MostForKill() * KillsOf(*player);
}

void PointsController::OnDestroy() {
  const Ref<PlayerModel> model = m_row.PlayerModel;
  if (!model || !model->IsPlayer || !Scene()) return;
  // Adds what a kill can bring at most: the player's client may not have told yet of the points for the last one.
  const int withTheLastKill = m_row.points + Scene()->GetComboInfo().MostForKill();
  KeepPoints(*model, std::min(withTheLastKill, MostPoints()));
}

void PointsController::ReadState(ByteReader& from) {
  const auto points = from.Get<std::int16_t>();
  const auto kills = from.Get<std::uint8_t>(), deaths = from.Get<std::uint8_t>(), assists = from.Get<std::uint8_t>();
  const auto ping = from.Get<std::int16_t>();
  if (!from.Ok() || m_isFinal || points < 0 || points > MostPoints()) return;
  m_row.ping = ping;
  const auto scores = [this] { return std::tuple(m_row.points, m_row.kills, m_row.deaths, m_row.assists); };
  if (scores() == std::tuple(points, kills, deaths, assists)) return;
  m_row.points = points;
  m_row.kills = kills;
  m_row.deaths = deaths;
  m_row.assists = assists;
  FieldsChanged.Raise();
}

static const Registered<PointsController> registered;

}  // namespace game
