#include "tests/battles/BattleWatch.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/core/Engine.h"
#include "engine/physics/Collider.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/Objectives.h"
#include "game/battle/score/IPointsController.h"
#include "game/foundation/ControllersManager.h"
#include "game/session/IConnectionController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

int HealthOf(const BotController& bot) { return bot.Player().Health().hp + bot.Player().Health().armor; }

// The square of the map in which a position lies. It is 4 m wide, as much as a corner or a doorway takes.
std::string PlaceOf(Vec3 position) {
  constexpr float Size = 4;
  const auto square = [](float value) {
    return std::to_string(static_cast<int>(std::floor(value / Size)) * int(Size));
  };
  return Scenes::Active().name.substr(std::string_view("BattleScene_").size()) + " " + square(position.x) + "," +
         square(position.z);
}

int LevelOf(const IGamePlayerController& player) { return player.PlayerInitializationData().DynamicInfo.level; }

// Whether somebody at this place takes the mode's objective, or guards it.
bool IsAtObjective(Vec3 place) {
  constexpr float Near = 5, Guarded = 15;
  if (const auto wagon = FindController<IWagonController>())
    return glm::distance(wagon->Wagon()->Position(), place) < Near;
  const auto all = FindController<IControlPointCollection>();
  const auto points = all ? all->ControlPoints() : std::vector<Ref<IControlPoint>>();
  const auto isNear = [place](const auto& point) { return glm::distance(point->Position(), place) < Guarded; };
  return points.empty() || std::ranges::any_of(points, isNear);
}

bool IsInWall(Vec3 place) {
  const auto isWall = [](const Ref<Collider>& near) { return near->Object().name != "Wagon"; };
  return std::ranges::any_of(Physics::Overlap(place, 0.25f, Layers::GetLayerMasks({"Level"})), isWall);
}

std::string Leader(const std::map<std::string, float>& standing) {
  std::string leader;
  float best = -1;
  for (const auto& [name, score] : standing) {
    if (score == best) leader.clear();
    if (score > best) {
      leader = name;
      best = score;
    }
  }
  return leader;
}

}  // namespace

void BattleWatch::Look() {
  if (m_start == 0) m_start = Clock::Now();
  for (auto& [name, fighter] : m_fighters) Follow(fighter);
  if (Clock::Now() < m_start + double(m_history.size())) return;
  m_history.push_back(Score());
  for (const Ref<BotController>& bot : Scenes::FindAll<BotController>()) {
    if (bot->Player().IsInitialized() && !m_fighters.contains(bot->Player().NickName())) Meet(bot);
  }
}

void BattleWatch::Meet(const Ref<BotController>& bot) {
  Fighter& fighter = m_fighters[bot->Player().NickName()];
  fighter.bot = bot;
  bot->Player().LocalPlayerGetsDamage += [this, &fighter](const PlayerDamageEventData& hit) {
    Hurt(fighter, hit.Delaer, fighter.health - HealthOf(*fighter.bot));
  };
  bot->Player().PlayerWasKilled +=
      [this, &fighter](const PlayerWasKilledEventData& kill) { Killed(fighter, kill.Killer); };
}

void BattleWatch::Follow(Fighter& fighter) {
  const BotController& bot = *fighter.bot;
  const bool isDead = bot.Player().IsDead();
  const Vec3 now = bot.Object().Position();
  fighter.health = HealthOf(bot);
  for (const float part : {now.x, now.y, now.z}) m_way = m_way * 1099511628211u + std::bit_cast<std::uint32_t>(part);

  const Ref<IWeaponController> gun = bot.Player().PlayerWeaponController()->CurrentWeapon();
  if (gun && !isDead && bot.Hands().Enemy()) m_guns[gun->Preset().presetId].seconds += Clock::FrameTime();
  Judge(fighter);
}

// Notes whether the bot behaves as people do.
void BattleWatch::Judge(Fighter& fighter) {
  constexpr float Step = 0.5f, Bit = 0.01f;  // metres
  constexpr double Quick = 0.3;              // seconds: a bot that turns back twice within them trembles
  const BotController& bot = *fighter.bot;
  const Vec3 now = bot.Object().Position();
  if (glm::distance(now, fighter.place) > Step || bot.Player().IsDead() || bot.Hands().Enemy()) {
    fighter.place = now;
    fighter.since = Clock::Now();
  }
  fighter.rested = std::max(fighter.rested, Clock::Now() - fighter.since);
  const Vec3 way = now - std::exchange(fighter.last, now);
  if (glm::dot(way, std::exchange(fighter.way, way)) < -Bit * Bit) {
    const double since = Clock::Now() - std::exchange(fighter.turned, Clock::Now());
    if (since < Quick) fighter.trembled += since;
  }
  fighter.hasReached = fighter.hasReached || IsAtObjective(now);
  fighter.inWalls += !bot.Player().IsDead() && IsInWall(now);
}

void BattleWatch::Hurt(Fighter& victim, const Ref<IGamePlayerController>& by, int damage) {
  constexpr double Pause = 4;  // seconds without a hit: the next one begins another fight
  if (Clock::Now() > victim.lastHurt + Pause) victim.hurtSince = Clock::Now();
  victim.lastHurt = Clock::Now();
  victim.health = HealthOf(*victim.bot);
  const Ref<IWeaponController> gun = by ? by->PlayerWeaponController()->CurrentWeapon() : nullptr;
  if (gun) m_guns[gun->Preset().presetId].damage += static_cast<float>(damage);
}

void BattleWatch::Killed(Fighter& victim, const Ref<IGamePlayerController>& by) {
  Hurt(victim, by, victim.health);
  m_record.deaths.push_back({.place = PlaceOf(victim.bot->Object().Position()),
                             .seconds = static_cast<float>(Clock::Now() - victim.hurtSince),
                             .above = by ? LevelOf(*by) - LevelOf(victim.bot->Player()) : 0,
                             .side = std::string(EnumName(victim.bot->Player().CurrentPlayerModel()->Team))});
  victim.lastHurt = -1000;
}

// The score of each side or player. While both sides have the same, tells what decides instead: with a wagon, how far
// it has come for blue and how much time has passed for red; in other modes the kills.
BattleWatch::Standing BattleWatch::Score() const {
  const auto hub = FindController<IBattleSceneController>();
  const auto mode = FindController<IBattleModeController>();
  const auto wagon = FindController<IWagonController>();
  Standing standing;
  if (!HasTeams()) {
    for (const Ref<StatPlayer>& row : hub->PlayersStats()) standing[row->PlayerName()] = row->points;
    return standing;
  }
  standing = {{"red", float(hub->TeamScore(Team::red))}, {"blue", float(hub->TeamScore(Team::blue))}};
  if (standing["red"] != standing["blue"]) return standing;
  if (mode->CurrentMode() == GameModeType::TeamWagonCapture && wagon) {
    const auto passed = static_cast<float>(Clock::Now() - m_start);
    return {{"red", passed / (passed + mode->TimeToEnd())}, {"blue", wagon->DistanceRatio()}};
  }
  for (const Ref<StatPlayer>& row : hub->PlayersStats())
    standing[row->Team() == Team::red ? "red" : "blue"] += row->kills;
  return standing;
}

void BattleWatch::Judge(const Standing& end) {
  const std::size_t count = m_history.size(), fifth = count / 5;
  m_record.winner = Leader(end);
  if (end.contains("blue")) {
    const float blue = end.at("blue"), all = blue + end.at("red");
    m_record.ofBlue = all > 0 ? blue / all : 0.5f;
  }
  std::size_t since = count;
  while (since > 0 && Leader(m_history[since - 1]) == m_record.winner) --since;
  m_record.ledSince = m_record.winner.empty() ? 1 : float(since) / float(std::max(count, std::size_t{1}));
  if (fifth == 0) return;

  const Standing& late = m_history[count - fifth];
  const float best = std::ranges::max_element(late, {}, [](const auto& side) { return side.second; })->second;
  const std::string leader = Leader(late);
  for (const auto& [name, score] : late) {
    float most = 0;
    for (std::size_t i = fifth; i < count; ++i) most = std::max(most, m_history[i][name] - m_history[i - fifth][name]);
    if (name != leader) m_record.wasOpen |= score + most >= best;
  }
}

void BattleWatch::JudgeBots() {
  constexpr float Enough = 90;  // seconds: in a shorter battle not every bot reaches the objective
  const bool hadTime = m_record.length >= Enough;
  for (const auto& [name, fighter] : m_fighters) {
    m_record.rested = std::max(m_record.rested, static_cast<float>(fighter.rested));
    m_record.trembled += static_cast<float>(fighter.trembled) / m_record.length * 60;
    m_record.inWalls += fighter.inWalls;
    m_record.reached += fighter.hasReached || !hadTime ? 1 / static_cast<float>(m_fighters.size()) : 0;
  }
}

BattleRecord BattleWatch::Finish() {
  m_record.length = static_cast<float>(Clock::Now() - m_start);
  Judge(Score());
  JudgeBots();
  for (auto& [name, gun] : m_guns) {
    gun.name = name;
    m_record.guns.push_back(gun);
  }
  m_record.way = std::to_string(m_way);
  return m_record;
}

}  // namespace game
