#include "backend/meta/MatchResult.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "backend/meta/Account.h"
#include "backend/meta/BattlePass.h"
#include "backend/meta/Market.h"
#include "backend/meta/ProfileKeys.h"

namespace backend {

namespace {

struct Score {
  int points, kills, assists, deaths;
};

// A medal for the player who was best in one of a battle's scores.
struct Medal {
  std::string_view score;
  int number;           // as in the client's ScoreType
  const char* counted;  // key in the player's rating: how many of these medals they have
};
constexpr Medal AllMedals[] = {
    {"Kills", 1, "top_kill"}, {"Assists", 2, "top_assists"}, {"Deaths", 4, "min_death"}, {"Points", 8, "top_score"}};

Score ScoreOf(const Json& result, const std::string& id) {
  const Json* own = FindBy(Member(result, "al"), "id", id);
  if (!own) return {};
  const Json& scores = Member(*own, "s");
  const auto read = [&](const char* key) { return std::max(Int(scores, key), 0); };
  return {read("Points"), read("Kills"), read("Assists"), read("Deaths")};
}

// Whether a player stayed for as long as the shortest battle: the best players need nearly half a minute to win one.
bool HasFought(const Matches::Played& played) {
  constexpr double Shortest = 20;
  return played.seconds >= std::min(Shortest, Number(played.rules, "match_duration"));
}

// Whether a player can have reached `score` in the time played. The best get some ten points a second.
bool IsPossible(const Score& score, double seconds) {
  constexpr double PointsPerSecond = 10, PointsAtOnce = 100;
  return score.points <= PointsAtOnce + PointsPerSecond * seconds && score.kills + score.assists <= 1 + seconds &&
         score.deaths <= 1 + seconds / 2;
}

void CountBattle(Json& package, const Score& score, const std::string& outcome, const Json& medals) {
  Json& rating = package[keys::Rating];
  const auto add = [&](const char* key, int value) { rating[key] = Int(rating, key) + value; };
  if (outcome == "Win") add("win", 1);
  if (outcome == "Fail") add("defeat", 1);
  for (const Medal& medal : AllMedals) add(medal.counted, Contains(medals, medal.number) ? 1 : 0);
  add("total_kill", score.kills), add("total_death", score.deaths);
  add("total_score", score.points), add("total_assists", score.assists);
  Json& person = package[keys::Person];
  person[keys::Battles] = Int(person, keys::Battles) + 1;
}

// The ids of all looks of this kind that fit the player's body.
std::vector<Json> LooksThatFit(const Tables& tables, const Json& package, const account::LookKind& kind) {
  std::vector<Json> ids;
  for (const Json& look : Member(tables.cfg, kind.catalogue))
    if (account::Fits(package, kind, look)) ids.push_back(Member(look, "id"));
  return ids;
}

bool Owns(const Json& package, const account::LookKind& kind, const Json& id) {
  return Contains(Member(Member(package, keys::Info), kind.owned), id);
}

// Gives one look or weapon skin that the player lacks, if there is any. Leaves out those that the battle pass gives:
// else a later step of the pass would bring nothing.
void GiveLook(const Tables& tables, Json& package, double utc, engine::Random& random) {
  Json afterSeason = package;
  pass::Open(tables, afterSeason, utc);
  pass::AddScore(tables, afterSeason, std::numeric_limits<int>::max(), utc);
  std::vector<std::pair<account::LookKind, Json>> missing;
  for (const account::LookKind& kind : account::LookKinds) {
    for (const Json& id : LooksThatFit(tables, package, kind))
      if (!Owns(afterSeason, kind, id)) missing.emplace_back(kind, id);
  }
  if (missing.empty()) return;
  const auto& [kind, id] = missing[static_cast<std::size_t>(random.Below(static_cast<int>(missing.size())))];
  package[keys::Info][std::string(kind.owned)].push_back(id);
}

// What the player has got since `before`. The pass gives the same clothes for both body types; those for the other one
// are left out here.
Json NewLooks(const Tables& tables, const Json& before, const Json& package) {
  Json looks;
  for (const account::LookKind& kind : account::LookKinds) {
    Json& gained = looks[std::string(kind.owned)] = Json::array();
    for (const Json& id : LooksThatFit(tables, package, kind))
      if (Owns(package, kind, id) && !Owns(before, kind, id)) gained.push_back(id);
  }
  return looks;
}

// What a player gets for a battle, not yet multiplied by `win` and the factor for premium.
struct Pay {
  double experience, soft;
  double first;  // part of the experience: the bonus of the best player
  double win;    // the factor for winners, else 1
};

Pay PayFor(const Tables& tables, const Json& package, const Json& result, const Score& score) {
  const Json& rules = tables.rewards;
  const Json& table = Member(result, "al");  // best first; of several with the best score only the first one counts
  const bool isFirst = table.is_array() && !table.empty() && Text(table.front(), "id") == Text(package, keys::Id);
  const double first = isFirst ? Number(rules, "first") : 0;
  return {.experience = Number(rules, "exp") + score.points * Number(rules, "perPoint") + first,
          .soft = Number(tables.Tier(account::Experience(package)), "mode_reward_soft"),
          .first = first,
          .win = Text(result, "mr") == "Win" ? Number(rules, "win", 1) : 1};
}

Json Coins(double experience, double soft, double factor) {
  const auto round = [&](double value) { return static_cast<int>(std::lround(value * factor)); };
  return {{"we", round(experience)}, {keys::Experience, round(experience)}, {keys::Soft, round(soft)}, {keys::Hard, 0}};
}

// The numbers of the medals that the player has earned. A score of 0 earns only the one for the fewest deaths.
Json Medals(const Json& result, const std::string& id) {
  const Json* own = FindBy(Member(result, "al"), "id", id);
  Json medals = Json::array();
  for (const Medal& medal : AllMedals) {
    const bool isEarned = medal.score == "Deaths" || (own && Int(Member(*own, "s"), medal.score) > 0);
    if (isEarned && Text(Member(result, "bsp"), medal.score) == id) medals.push_back(medal.number);
  }
  return medals;
}

}  // namespace

Json Reward(const Tables& tables, Json& package, const Json& report, const Matches::Played& played, double utc,
            engine::Random& random) {
  const Json& rules = tables.rewards;
  const std::string id = Text(package, keys::Id);
  const Score claim = ScoreOf(report, id);
  if (!HasFought(played)) {
    const Json none = Coins(0, 0, 0), looks = NewLooks(tables, package, package);
    return {{"r", none}, {"p", none}, {"m", Json::array()}, {"t", 0}, {"skin", looks}, {"total_score", claim.points}};
  }
  // Clients report the scores that the battle's host gives them, and a host may lie. It mustn't cost its guests their
  // pay: they get what a player without points gets.
  const Json result = IsPossible(claim, played.seconds) ? report : Json::object();
  const Score score = ScoreOf(result, id);
  const Json before = package, medals = Medals(result, id);
  const Pay pay = PayFor(tables, package, result, score);
  const bool isPremium = account::IsPremium(package, utc);
  const double premiumFactor = Number(rules, "premium", 1), factor = isPremium ? premiumFactor : 1;
  Json standard = Coins(pay.experience, pay.soft, pay.win);
  Json premium = Coins(pay.experience, pay.soft, pay.win * premiumFactor);
  const Json gained = isPremium ? premium : standard;

  // The pass gives its share now, so that the client hears of it as part of the reward.
  pass::AddScore(tables, package, score.points, utc);
  Json& money = package[keys::Money];
  for (const char* coin : {keys::Experience, keys::Soft, keys::Hard}) {
    const int gift = Int(money, coin) - Int(Member(before, keys::Money), coin);
    money[coin] = Int(money, coin) + Int(gained, coin);
    for (Json* told : {&standard, &premium}) (*told)[coin] = Int(*told, coin) + gift;
  }
  for (const char* hand : keys::Hands)
    market::AddWeaponExperience(package, Int(package[hand], keys::WeaponId), Int(gained, "we"));
  CountBattle(package, score, Text(result, "mr"), medals);
  const int every = Int(rules, "lookEvery");
  if (every > 0 && Int(package[keys::Person], keys::Battles) % every == 0) GiveLook(tables, package, utc, random);

  return {{"r", standard},
          {"p", premium},
          {"m", medals},
          {"t", isPremium ? 1 : 0},
          {"skin", NewLooks(tables, before, package)},
          {"bonus_topscoreplayer", static_cast<int>(std::lround(pay.first * factor))},
          {"bonus_win_team_score", static_cast<int>(std::lround(pay.experience * (pay.win - 1) * factor))},
          {"total_score", claim.points}};
}

}  // namespace backend
