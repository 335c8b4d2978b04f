#include "tests/battles/BattleTable.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <numeric>
#include <string>

namespace game {
namespace {

using Battles = std::vector<BattleRecord>;

double Middle(std::vector<double> values) {
  if (values.empty()) return 0;
  std::ranges::sort(values);
  return values[values.size() / 2];
}

std::vector<double> Values(const Battles& battles, float BattleRecord::*value) {
  std::vector<double> values;
  for (const BattleRecord& battle : battles) values.push_back(battle.*value);
  return values;
}

double Mean(const Battles& battles, float BattleRecord::*value) {
  const std::vector<double> values = Values(battles, value);
  return std::accumulate(values.begin(), values.end(), 0.0) / double(values.size());
}

// The slowest frame that is the battle's own doing: if only one of two equal runs has it, other programs caused it.
float SlowestFrame(const BattleRecord& battle, const BattleRecord& again) {
  float slowest = 0;
  for (const BattleRecord::SlowFrame& frame : battle.slowFrames) {
    const auto same = std::ranges::find(again.slowFrames, frame.number, &BattleRecord::SlowFrame::number);
    if (same != again.slowFrames.end()) slowest = std::max(slowest, std::min(frame.milliseconds, same->milliseconds));
  }
  return slowest;
}

double Most(const Battles& battles, float BattleRecord::*value) { return std::ranges::max(Values(battles, value)); }

double Percent(const Battles& battles, auto&& holds) {
  return 100.0 * double(std::ranges::count_if(battles, holds)) / double(battles.size());
}

std::vector<BattleRecord::Death> Deaths(const Battles& battles) {
  std::vector<BattleRecord::Death> deaths;
  for (const BattleRecord& battle : battles) deaths.insert(deaths.end(), battle.deaths.begin(), battle.deaths.end());
  return deaths;
}

}  // namespace

void BattleTable::Tell(std::string_view what, double value, const char* unit) const {
  std::printf("  %-30.*s %8.2f %s\n", int(what.size()), what.data(), value, unit);
}

void BattleTable::Row(std::string_view what, double value, const char* unit, double least, double most) {
  const bool isGood = value >= least && value <= most;
  m_missed += !isGood;
  std::printf("  %-30.*s %8.2f %-5s %6.3g to %-6.3g%s\n", int(what.size()), what.data(), value, unit, least, most,
              isGood ? "" : "  <--");
}

void BattleTable::Print(std::string_view mode, const Battles& battles) {
  std::printf("\n%.*s, %zu battles of %.0f s, %.0f deaths each\n", int(mode.size()), mode.data(), battles.size(),
              Mean(battles, &BattleRecord::length), double(Deaths(battles).size()) / double(battles.size()));
  PrintResult(mode, battles);
  PrintDeaths(battles);
  PrintConduct(battles);
  Row("a frame", Middle(Values(battles, &BattleRecord::frame)), "ms", 0, 1);
  Row("to each client", Mean(battles, &BattleRecord::bytesPerSecond) / 1000, "KB/s", 0, 3);
  Row("with faults", Percent(battles, [](const auto& b) { return !b.faults.empty(); }), "%", 0, 0);
  for (const BattleRecord& battle : battles)
    for (const std::string& fault : battle.faults) std::printf("    %s\n", fault.c_str());
}

void BattleTable::PrintResult(std::string_view mode, const Battles& battles) {
  // How far from 50 % a fair mode may be, in percent: chance brings more only once in hundreds of runs. `chance` is for
  // the battles that a side wins, `share` for its points and kills.
  const double chance = 150 / std::sqrt(double(battles.size())), share = 40 / std::sqrt(double(battles.size()));
  const auto deaths = Deaths(battles);
  if (std::ranges::count(deaths, "none", &BattleRecord::Death::side) == 0) {
    Row("won by blue", Percent(battles, [](const auto& b) { return b.winner == "blue"; }), "%", 50 - chance,
        50 + chance);
    Row("won by red", Percent(battles, [](const auto& b) { return b.winner == "red"; }), "%", 50 - chance, 50 + chance);
    if (mode != "TeamWagonCapture")
      Row("points by blue", 100 * Mean(battles, &BattleRecord::ofBlue), "%", 50 - share, 50 + share);
    const auto ofRed = std::ranges::count(deaths, "red", &BattleRecord::Death::side);
    Row("kills by blue", 100.0 * double(ofRed) / double(deaths.size()), "%", 50 - share, 50 + share);
  }
  Row("open until the last fifth", Percent(battles, [](const auto& b) { return b.wasOpen; }), "%", 50 - chance, 100);
  Tell("the lead changed in it", Percent(battles, [](const auto& b) { return b.ledSince >= 0.8f; }), "%");
}

void BattleTable::PrintDeaths(const Battles& battles) {
  std::vector<double> seconds;
  int byBetter = 0, byWorse = 0;
  std::map<std::string, std::map<std::string, int>> maps;  // deaths by map and square
  for (const BattleRecord::Death& death : Deaths(battles)) {
    seconds.push_back(death.seconds);
    byBetter += death.above > 0;
    byWorse += death.above < 0;
    ++maps[death.place.substr(0, death.place.find(' '))][death.place];
  }
  // No range is wanted here: ./bench newcomer judges whether bots shoot too well.
  Tell("time to kill", Middle(seconds), "s");
  Tell("the better of two levels wins", 100.0 * byBetter / std::max(byBetter + byWorse, 1), "%");
  for (const auto& [map, places] : maps) {
    int all = 0;
    for (const auto& [place, count] : places) all += count;
    const auto worst = std::ranges::max_element(places, {}, [](const auto& place) { return place.second; });
    Row("deaths at " + worst->first, 100.0 * worst->second / all, "%", 0, 12);
  }
}

void BattleTable::PrintConduct(const Battles& battles) {
  const auto hasWalls = [](const BattleRecord& battle) { return battle.inWalls > 0; };
  Row("a bot stood still at most", Most(battles, &BattleRecord::rested), "s", 0, 5);
  Row("bots tremble in a minute", Mean(battles, &BattleRecord::trembled), "s", 0, 6);
  Row("with a bot in a wall", Percent(battles, hasWalls), "%", 0, 0);
  Row("bots at the mode's objective", 100 * Mean(battles, &BattleRecord::reached), "%", 100, 100);
}

void BattleTable::PrintCost(double botsFrame, const BattleRecord& battle, const BattleRecord& again) {
  Row("of a frame for six bots", botsFrame, "ms", 0, 0.3);
  Row("the slowest frame", SlowestFrame(battle, again), "ms", 0, 4);
  Row("the same battle again", battle.way == again.way, "", 1, 1);
}

// Guns that one buys must be no worse than the first ones. How much better they are for people doesn't show here, since
// bots lose nothing by spread and recoil: ./bench newcomer tells that.
void BattleTable::PrintGuns(const Battles& battles) {
  std::map<std::string, BattleRecord::Gun> guns;
  BattleRecord::Gun first;
  for (const BattleRecord& battle : battles) {
    for (const BattleRecord::Gun& gun : battle.guns) {
      guns[gun.name] += gun;
      if (gun.name.starts_with("S1_")) first += gun;
    }
  }
  std::puts("\nDamage a second with somebody in sight, against the first guns");
  for (const auto& [name, gun] : guns) {
    const float damage = gun.damage / gun.seconds;
    Row(name + " (" + std::to_string(int(damage)) + ")", 100 * damage * first.seconds / first.damage, "%", 85, 160);
  }
}

}  // namespace game
