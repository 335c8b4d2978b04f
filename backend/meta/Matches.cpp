#include "backend/meta/Matches.h"

#include <algorithm>

#include "backend/meta/Account.h"
#include "backend/meta/Bots.h"
#include "engine/core/Log.h"

namespace backend {

namespace {

constexpr std::size_t MostPeople = 8;
constexpr double HostPatience = 60;

}  // namespace

Matches::Matches(const Tables& tables, Push push, int countdown, std::uint64_t seed)
    : m_tables(tables), m_push(std::move(push)), m_countdown(countdown), m_random(seed) {}

Matches::Person* Matches::Match::Find(int peer) {
  const auto found = std::ranges::find(people, peer, &Person::peer);
  return found == people.end() ? nullptr : &*found;
}

std::size_t Matches::Match::Heads(std::string_view team) const {
  return static_cast<std::size_t>(std::ranges::count(people, team, &Person::team) +
                                  std::ranges::count(bots, team, [](const Json& bot) { return Text(bot, "team"); }));
}

std::string Matches::Match::SmallerTeam() const { return Heads("blue") < Heads("red") ? "blue" : "red"; }

Matches::Match* Matches::Find(int peer) {
  const auto found = std::ranges::find_if(m_matches, [&](Match& match) { return match.Find(peer) != nullptr; });
  return found == m_matches.end() ? nullptr : &*found;
}

void Matches::Tell(const Match& match, Person& member, std::string state) {
  member.told = std::move(state);
  m_push(member.peer, "match_wait", {{"r", match.id}, {"w", match.countdown}, {"s", member.told}});
}

void Matches::TellAll(Match& match, const std::string& state) {
  for (Person& member : match.people) Tell(match, member, state);
}

// Its match is over for who has its result; the others may still be there.
void Matches::LeaveEnded(int peer) {
  Match* match = Find(peer);
  if (match && match->Find(peer)->hasResult) Leave(peer);
}

void Matches::Start(int peer, const Profile& profile) {
  LeaveEnded(peer);
  Match* match = Find(peer);
  if (!match) return StartAny(peer, profile);
  Person& member = *match->Find(peer);
  Tell(*match, member, member.told);
}

void Matches::StartAny(int peer, const Profile& profile) {
  const auto isOpen = [](const Match& match) {
    return match.people.size() < MostPeople && !match.isHidden && !match.isCustom;
  };
  if (const auto open = std::ranges::find_if(m_matches, isOpen); open != m_matches.end()) {
    return Enter(*open, peer, profile);
  }
  for (std::size_t tried = 0; tried < m_tables.modes.size(); ++tried) {
    const std::size_t round = m_nextMode / m_tables.modes.size();
    const Json& mode = m_tables.modes[m_nextMode++ % m_tables.modes.size()];
    const Json& scenes = Member(mode, "scenes");
    if (!Flag(mode, "ordinary") || scenes.empty()) continue;
    return Enter(Create(mode, scenes[round % scenes.size()], true), peer, profile);
  }
  engine::Log::Error("There is no ordinary mode to play");
}

void Matches::StartCustom(int peer, const Profile& profile, const Json& wish) {
  LeaveEnded(peer);
  if (Find(peer)) return Start(peer, profile);
  const Json* mode = FindBy(m_tables.modes, "gmt", Member(wish, "gt"));
  const std::string scene = Text(wish, "sc");
  const bool hasBots = Flag(wish, "b");
  if (!mode || scene.empty()) return engine::Log::Warning("Client " + std::to_string(peer) + " wants an unknown mode");
  const auto fits = [&](const Match& match) {
    return match.mode == *mode && match.scene == scene && match.hasBots == hasBots && !match.isHidden &&
           match.people.size() < MostPeople;
  };
  const auto open = std::ranges::find_if(m_matches, fits);
  if (open != m_matches.end()) return Enter(*open, peer, profile);
  Match& match = Create(*mode, scene, hasBots);
  match.isCustom = true;
  Enter(match, peer, profile);
}

Matches::Match& Matches::Create(const Json& mode, std::string scene, bool hasBots) {
  Match& match = m_matches.emplace_back();
  match.id = m_prefix + std::to_string(++m_lastMatch);
  match.mode = mode;
  match.scene = std::move(scene);
  match.hasBots = hasBots;
  match.countdown = m_countdown;
  match.next = m_now + (m_countdown > 0 ? 1 : 0);
  return match;
}

void Matches::Enter(Match& match, int peer, const Profile& profile) {
  match.people.push_back({.peer = peer, .profile = &profile, .team = match.SmallerTeam()});
  Person& newcomer = match.people.back();
  if (match.phase == Phase::Running) return EnterRunning(match, newcomer);
  MakeWay(match, newcomer);
  Tell(match, newcomer, match.people.size() == 1 ? "Wait" : match.people.front().told);
}

void Matches::EnterRunning(Match& match, Person& newcomer) {
  const Json all = Describe(match);
  Json news;
  for (const char* key : {"rn", "gmt", "sn", "wl", "aa", "ut"}) news[key] = all[key];
  for (const Person& member : match.people) {
    if (&member != &newcomer) m_push(member.peer, "match_newuser", news);
  }
  const std::string bot = MakeWay(match, newcomer);
  if (!bot.empty()) m_push(match.master, "match_delbot", {{"i", std::stoi(bot)}});
  Invite(match, newcomer);
}

// Gives the id of the bot that had to go; "": nobody had to.
std::string Matches::MakeWay(Match& match, const Person& newcomer) {
  const auto isInTheWay = [&](const Json& bot) {
    return Text(bot, "team") == newcomer.team || Text(bot, "team") == "none";
  };
  const auto bot = std::ranges::find_if(match.bots, isInTheWay);
  const std::size_t heads = match.people.size() + match.bots.size();
  if (heads <= static_cast<std::size_t>(Int(match.mode, "heads")) || bot == match.bots.end()) return {};
  std::string id = Text(*bot, "ID");
  match.bots.erase(bot);
  return id;
}

void Matches::Invite(const Match& match, Person& guest) {
  Tell(match, guest, "WaitInvite");
  m_push(guest.peer, "match_invite", Describe(match));
}

void Matches::Step(double now) {
  m_now = now;
  for (auto next = m_matches.begin(); next != m_matches.end();) {
    Match& match = *next++;  // it may end in here
    if (match.phase == Phase::Running || now < match.next) continue;
    if (match.phase == Phase::Waiting) {
      CountDown(match);
    } else {
      Person& host = match.people.front();
      engine::Log::Warning("Client " + std::to_string(host.peer) + " didn't make the room of " + match.id);
      Tell(match, host, "Destroy");
      Leave(host.peer);
    }
  }
}

void Matches::CountDown(Match& match) {
  if (match.countdown == 0) return AskHost(match);
  TellAll(match, "Starting");
  --match.countdown;
  match.next += 1;
}

// Bots are chosen here, so that the host loads what they will carry.
void Matches::AskHost(Match& match) {
  match.phase = Phase::AwaitingHost;
  match.next = m_now + HostPatience;
  match.master = match.people.front().peer;
  match.bots.clear();
  AddBots(match);
  TellAll(match, "WaitMaster");
  m_push(match.master, "match_create", Describe(match));
}

// Bots are told only now: the battle doesn't hear of earlier ones.
void Matches::Ready(int peer) {
  Match* match = Find(peer);
  if (!match || match->phase != Phase::AwaitingHost || match->master != peer) return;
  match->phase = Phase::Running;
  AddBots(*match);  // for who has left meanwhile
  for (const Json& bot : match->bots) m_push(peer, "match_newbot", bot);
  for (Person& member : match->people) {
    if (member.peer != peer) Invite(*match, member);
  }
  Tell(*match, *match->Find(peer), "Game");
}

void Matches::Join(int peer) {
  Match* match = Find(peer);
  if (match && match->phase == Phase::Running) Tell(*match, *match->Find(peer), "Game");
}

void Matches::Leave(int peer) {
  Match* match = Find(peer);
  if (!match) return;
  std::erase_if(match->people, [&](const Person& member) { return member.peer == peer; });
  if (match->people.empty()) {
    m_matches.remove_if([&](const Match& each) { return &each == match; });
  } else if (match->master == peer) {
    match->master = match->people.front().peer;
    if (match->phase != Phase::AwaitingHost) return;
    match->id = m_prefix + std::to_string(++m_lastMatch);  // the old room may exist half made
    AskHost(*match);
  }
}

void Matches::Fail(int peer, const std::string& room) {
  const Match* match = Find(peer);
  if (match && match->id == room) Leave(peer);
}

void Matches::SetMaster(int peer) {
  Match* match = Find(peer);
  if (match && match->phase == Phase::Running) match->master = peer;
}

void Matches::Hide(int peer, const std::string& room) {
  Match* match = Find(peer);
  if (match && match->id == room) match->isHidden = true;
}

bool Matches::TakeResult(int peer) {
  Match* match = Find(peer);
  if (!match || match->phase != Phase::Running) return false;
  match->isHidden = true;  // it is over
  return !std::exchange(match->Find(peer)->hasResult, true);
}

void Matches::End(int peer) {
  if (Match* match = Find(peer)) Tell(*match, *match->Find(peer), "End");
}

Json Matches::Describe(const Match& match) const {
  Json weapons = Json::array(), abilities = Json::array(), teams = Json::object();
  const auto add = [](Json& list, const std::string& id) {
    if (!id.empty() && !Contains(list, id)) list.push_back(id);
  };
  const auto addWeapon = [&](const Json& carried) {
    if (const Json* weapon = m_tables.Weapon(Int(carried, "i"))) add(weapons, Text(*weapon, "sid"));
  };
  for (const Person& member : match.people) {
    const Json& package = member.profile->package;
    addWeapon(Member(package, "w0")), addWeapon(Member(package, "w1"));
    add(abilities, Text(Member(package, "pbi"), "aa"));
    teams[Text(package, "id")] = member.team;
  }
  for (const Json& bot : match.bots) {
    for (const Json& weapon : Member(bot, "weapons")) addWeapon(weapon);
  }
  Json settings = Member(match.mode, "cfg");
  settings["scene"] = match.scene;
  settings["bots"] = match.hasBots;
  // With fewer people than that the battle would never begin.
  const auto people = static_cast<int>(match.people.size());
  const int heads = match.hasBots ? std::max(people, Int(match.mode, "heads")) : people;
  Json& least = settings["parameters"]["min_player_count"];
  least = std::min(least.is_number() ? least.get<int>() : 1, heads);
  return {{"rn", match.id},    {"gmt", Text(match.mode, "gmt")},
          {"sn", match.scene}, {"wl", weapons},
          {"aa", abilities},   {"ut", teams},
          {"cfg", settings}};
}

void Matches::AddBots(Match& match) {
  if (!match.hasBots) return;
  const bool hasTeams = Text(match.mode, "gmt") != "Deathmatch";
  const int level = account::Level(m_tables, match.people.front().profile->package);
  const auto heads = static_cast<std::size_t>(std::max(Int(match.mode, "heads"), 0));
  while (match.people.size() + match.bots.size() < heads) {
    Json bot = MakeBot(m_tables, ++match.lastBot, level, match.bots, m_random);
    if (hasTeams) bot["team"] = match.SmallerTeam();
    match.bots.push_back(std::move(bot));
  }
}

}  // namespace backend
