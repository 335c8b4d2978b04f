#include "backend/meta/Matches.h"

#include <algorithm>

#include "backend/meta/Account.h"
#include "backend/meta/Bots.h"
#include "backend/meta/ProfileKeys.h"
#include "engine/core/Log.h"

namespace backend {

namespace {

constexpr std::size_t MostPeople = 8;
// Seconds. If all clients of a battle have been silent for this long, nobody new is sent there. Clients report every 5.
constexpr double SilencePatience = 10;
// Seconds. If a client in a battle's room has been silent for this long, a bot plays for it. If it isn't in the room
// yet, it is taken out of the match. Clients give up a silent server after the same time.
constexpr double MostSilence = 15;
// Seconds that a player may take to make a battle's room, or to enter it. Then the others are asked to make one, or a
// bot plays instead.
constexpr double WayPatience = 6;
// Seconds after which a player who still hasn't entered the room is taken out of the match.
constexpr double LongestWay = 30;

// The name can't be guessed: else a stranger could make a room of that name first.
std::string NewRoomName() { return "match-" + engine::SecretDigits(); }

int Battles(const Profile& profile) { return Int(Member(profile.package, keys::Person), keys::Battles); }

auto IsOf(std::string_view team) {
  return [team](const Json& bot) { return Text(bot, "team") == team; };
}

}  // namespace

Matches::Matches(const Tables& tables, Push push, int countdown, std::uint64_t seed)
    : m_tables(tables), m_push(std::move(push)), m_countdown(countdown), m_random(seed) {}

Matches::Person* Matches::Match::Find(int peer) {
  const auto found = std::ranges::find(people, peer, &Person::peer);
  return found == people.end() ? nullptr : &*found;
}

std::size_t Matches::Match::People(std::string_view team) const {
  const auto plays = [&](const Person& person) { return !person.isAway && (team.empty() || person.team == team); };
  return static_cast<std::size_t>(std::ranges::count_if(people, plays));
}

std::size_t Matches::Match::Bots(std::string_view team) const {
  return static_cast<std::size_t>(std::ranges::count_if(bots, IsOf(team)));
}

Matches::Match* Matches::Find(int peer) {
  const auto found = std::ranges::find_if(m_matches, [&](Match& match) { return match.Find(peer) != nullptr; });
  return found == m_matches.end() ? nullptr : &*found;
}

bool Matches::IsHeard(const Person& person) const { return m_now - person.heardAt < SilencePatience; }

// A running battle is open only while one of its clients reports: otherwise its room may be gone. A player who couldn't
// enter a battle is next sent to one with others who couldn't. After a second failure none is open to them, so they get
// a new one. Else strangers could keep them out for ever.
Matches::Match* Matches::FindOpen(int peer, const Profile& profile, const std::function<bool(const Match&)>& fits) {
  const auto found = m_failures.find(peer);
  const int failures = found == m_failures.end() ? 0 : found->second;
  const auto isOpen = [&](const Match& match) {
    const int bearable = match.isSecondTry ? 1 : 0;
    if (failures > bearable || match.people.front().profile->version != profile.version) return false;
    const auto isThere = [&](const Person& person) {
      return person.isThere && IsHeard(person) && person.heardAt > match.failedAt;
    };
    return match.people.size() < MostPeople && !match.isHidden && !match.refused.contains(peer) && fits(match) &&
           (match.phase < Phase::Running || std::ranges::any_of(match.people, isThere));
  };
  const auto open = std::ranges::find_if(m_matches, isOpen);
  return open == m_matches.end() ? nullptr : &*open;
}

void Matches::Tell(const Match& match, Person& member, std::string state) {
  member.told = std::move(state);
  m_push(member.peer, "match_wait",
         {{"r", match.RoomOf(member)},
          {"w", match.countdown},
          {"s", member.told},
          {"gmt", Text(match.mode, "gmt")},
          {"sn", match.scene}});
}

void Matches::TellAll(Match& match, const std::string& state) {
  for (Person& member : match.people) Tell(match, member, state);
}

// After a message to everybody, the match doesn't change for a second. Else a player who comes and goes all the time
// would keep everybody's game busy with messages.
void Matches::PushAll(Match& match, std::string_view name, const Json& content) {
  match.next = m_now + 1;
  for (const Person& member : match.people) m_push(member.peer, name, content);
}

// Takes a player out of the match once their result has come; others may still be fighting there.
void Matches::LeaveEnded(int peer) {
  Match* match = Find(peer);
  if (match && match->Find(peer)->hasResult) Leave(peer);
}

void Matches::Start(int peer, const Profile& profile, bool isAlone) {
  LeaveEnded(peer);
  if (Match* match = Find(peer)) return Tell(*match, *match->Find(peer), match->Find(peer)->told);
  // Whoever has left a battle comes back into it while it goes on, also if its mode was named.
  const auto left = m_unpaid.find(&profile);
  const auto isLeft = [&](const Match& match) { return left != m_unpaid.end() && match.id == left->second.room; };
  Match* open = FindOpen(peer, profile, isLeft);
  if (!open) open = FindOpen(peer, profile, [](const Match& match) { return !match.isCustom; });
  if (open) return Enter(*open, peer, profile);
  std::vector<const Json*> modes;
  for (const Json& mode : m_tables.modes) {
    if (Flag(mode, "ordinary") && !(isAlone && Flag(mode, "forPeople"))) modes.push_back(&mode);
  }
  if (modes.empty()) return engine::Log::Error("There is no ordinary mode to play");
  // The modes come in turn. A server's first battle has the mode that follows the one of the player's last battle: else
  // somebody who starts a server for two battles an evening would always play the same two modes.
  if (!m_turn) m_turn = static_cast<std::size_t>(std::max(Battles(profile), 0));
  const std::size_t turn = (*m_turn)++;
  const Json &mode = *modes[turn % modes.size()], &scenes = mode.at("scenes");
  Enter(Create(mode, scenes.at(turn / modes.size() % scenes.size()), true), peer, profile);
}

bool Matches::StartCustom(int peer, const Profile& profile, const Json& wish) {
  LeaveEnded(peer);
  if (Find(peer)) {
    Start(peer, profile);
    return true;
  }
  const Json* mode = FindBy(m_tables.modes, "gmt", Member(wish, "gt"));
  const std::string scene = Text(wish, "sc");
  const bool hasBots = Flag(wish, "b");
  if (!mode || !Contains(Member(*mode, "scenes"), scene)) return false;
  Match* match = FindOpen(peer, profile, [&](const Match& each) {
    return each.mode == *mode && each.scene == scene && each.hasBots == hasBots;
  });
  if (!match) {
    match = &Create(*mode, scene, hasBots);
    match->isCustom = true;
  }
  Enter(*match, peer, profile);
  return true;
}

Matches::Match& Matches::Create(const Json& mode, std::string scene, bool hasBots) {
  Match& match = m_matches.emplace_back();
  match.id = NewRoomName();
  match.mode = mode;
  match.scene = std::move(scene);
  match.hasBots = hasBots;
  match.countdown = m_countdown;
  match.next = m_now + (m_countdown > 0 ? 1 : 0);
  return match;
}

// Whoever comes back after a lost connection stays on their side: the points that they have kept were earned for it.
// On the same connection they come from the lobby, begin without points, and make the sides equal.
void Matches::Enter(Match& match, int peer, const Profile& profile) {
  const auto left = m_unpaid.find(&profile);
  const bool isBack = left != m_unpaid.end() && left->second.room == match.id;
  const std::string team = isBack && left->second.peer != peer ? left->second.team : SmallerTeam(match);
  if (!isBack) m_unpaid.erase(&profile);
  match.people.push_back({.peer = peer, .profile = &profile, .team = team, .since = m_now, .heardAt = m_now});
  Person& newcomer = match.people.back();
  if (const auto failures = m_failures.extract(peer)) newcomer.failures = failures.mapped();
  if (newcomer.failures > 0 && match.people.size() == 1) {
    match.isSecondTry = true;
    return ChooseHost(match);
  }
  if (match.phase != Phase::Running) {
    return Tell(match, newcomer, match.people.size() == 1 ? "Wait" : match.people.front().told);
  }
  match.hasNewcomers = newcomer.isAway = true;
  Invite(match, newcomer);
}

void Matches::Renew(Match& match) {
  if (std::exchange(match.hasNewcomers, false)) {
    const Json all = Describe(match);
    Json news;
    for (const char* key : {"rn", "gmt", "sn", "wl", "aa", "ut"}) news[key] = all[key];
    PushAll(match, "match_newuser", news);
  }
  FillUp(match);
}

// The team with fewer people or, where these are equal, with fewer bots; else a random one.
std::string Matches::SmallerTeam(const Match& match) {
  const auto people = [&](std::string_view team) { return std::ranges::count(match.people, team, &Person::team); };
  const std::pair red(people("red"), match.Bots("red")), blue(people("blue"), match.Bots("blue"));
  return red < blue || (red == blue && m_random.Below(2) == 0) ? "red" : "blue";
}

void Matches::Invite(const Match& match, Person& guest) {
  guest.calledAt = m_now;
  Tell(match, guest, "WaitInvite");
  m_push(guest.peer, "match_invite", Describe(match));
}

bool Matches::IsOnTheWay(int peer) {
  Match* match = Find(peer);
  return match && !match->Find(peer)->isThere;
}

void Matches::Hear(int peer) {
  Match* match = Find(peer);
  if (!match) return;
  Person& person = *match->Find(peer);
  person.heardAt = m_now;
  if (person.isThere) person.isAway = false;
}

void Matches::Step(double now) {
  m_now = now;
  MissWhoDoesntCome();
  for (Match& match : m_matches) {
    if (match.phase == Phase::Waiting && now >= match.next) CountDown(match);
    if (match.phase == Phase::AwaitingHost && now >= match.next) AskAllForRooms(match);
    if (match.phase == Phase::Running && now >= match.next) Renew(match);
  }
}

// If a player in a battle's room is silent, a bot plays for them. They stay in the match, since their game may go on.
// Whoever doesn't reach the room in time is taken out of the match, and can't return to it.
void Matches::MissWhoDoesntCome() {
  std::vector<int> lost;
  for (Match& match : m_matches) {
    for (Person& person : match.people) {
      const bool isSilent = m_now - person.heardAt >= MostSilence;
      person.isAway = person.isAway || isSilent || (!person.isThere && m_now - person.calledAt >= WayPatience);
      if (person.isThere || (!isSilent && m_now - person.calledAt < LongestWay)) continue;
      lost.push_back(person.peer);
      match.refused.insert(person.peer);
    }
  }
  for (const int peer : lost) {
    Match& match = *Find(peer);
    Tell(match, *match.Find(peer), "Destroy");
    Leave(peer);
  }
}

void Matches::CountDown(Match& match) {
  if (match.countdown == 0) return ChooseHost(match);
  TellAll(match, "Starting");
  --match.countdown;
  match.next += 1;
}

// Prefers players who have never let others wait for a room, and among them the one with the most battles: strangers
// who come only to disturb have fought none. Chooses the bots first, so that the host loads what they will carry.
void Matches::ChooseHost(Match& match) {
  if (std::exchange(match.phase, Phase::AwaitingHost) != Phase::AwaitingHost) match.next = m_now + WayPatience;
  FillUp(match);
  const auto merit = [this](const Person& person) {
    return std::pair(!m_slow.contains(person.peer), Battles(*person.profile));
  };
  Person& host = *std::ranges::max_element(match.people, {}, merit);
  host.ownRoom = NewRoomName();
  TellAll(match, "WaitMaster");
  AskForRoom(match, host);
}

// The host is late, and may never come: everybody makes a room, and the first one that is ready is taken.
void Matches::AskAllForRooms(Match& match) {
  for (Person& person : match.people) {
    if (person.ownRoom.empty()) {
      person.ownRoom = NewRoomName();
      Tell(match, person, "WaitMaster");
      AskForRoom(match, person);
    } else if (m_now - person.calledAt >= WayPatience) {
      m_slow.insert(person.peer);
    }
  }
}

void Matches::AskForRoom(const Match& match, Person& host) {
  host.calledAt = m_now;
  Json order = Describe(match);
  order["rn"] = host.ownRoom;
  m_push(host.peer, "match_create", order);
}

// Lead() tells the host of the bots here, not earlier: its client listens for them only in the battle's scene.
void Matches::Ready(int peer, const std::string& room) {
  Match* match = Find(peer);
  const bool isFirst = match && match->phase == Phase::AwaitingHost && match->Find(peer)->ownRoom == room;
  if (isFirst) {
    Begin(*match, room);
    m_slow.erase(peer);
  }
  if (!FindAt(peer, room)) return;
  Lead(peer);
  for (Person& member : match->people) {
    if (isFirst && member.peer != peer) Invite(*match, member);
  }
  Join(peer, room);
}

void Matches::Begin(Match& match, const std::string& room) {
  for (Person& member : match.people) {
    member.ownRoom.clear();
    member.isAway = false;
  }
  FillUp(match);  // others may have come or left meanwhile
  match.id = room;
  match.phase = Phase::Running;
  match.next = m_now + 1;
}

void Matches::Join(int peer, const std::string& room) {
  Match* match = FindAt(peer, room);
  if (!match || match->phase != Phase::Running) return;
  Arrive(*match->Find(peer));
  Tell(*match, *match->Find(peer), "Game");
}

// The player stands in the battle's room. If they were there before, maybe until the connection was lost, that time
// counts, too: else their points would seem impossible.
void Matches::Arrive(Person& person) {
  person.isThere = true;
  person.isAway = false;
  if (const auto left = m_unpaid.extract(person.profile)) person.since -= left.mapped().played.seconds;
}

// The player's match, if `room` is its room, else null. A player without a match is told that the match in `room` no
// longer exists.
Matches::Match* Matches::FindAt(int peer, const std::string& room) {
  Match* match = Find(peer);
  if (match && match->id == room) return match;
  if (!match) m_push(peer, "match_wait", {{"r", room}, {"w", 0}, {"s", "Destroy"}});
  return nullptr;
}

void Matches::Leave(int peer) {
  Match* match = Find(peer);
  if (!match) return;
  const Person& person = *match->Find(peer);
  if (person.isThere && !person.hasResult)
    m_unpaid[person.profile] = {peer, match->id, person.team, PlayedBy(person, *match)};
  std::erase_if(match->people, [&](const Person& member) { return member.peer == peer; });
  const auto isHost = [](const Person& member) { return !member.ownRoom.empty(); };
  if (match->people.empty()) {
    m_matches.remove_if([&](const Match& each) { return &each == match; });
  } else if (match->phase == Phase::AwaitingHost && std::ranges::none_of(match->people, isHost)) {
    ChooseHost(*match);
  }
}

void Matches::Forget(int peer) {
  Leave(peer);
  for (auto& [profile, left] : m_unpaid) {
    if (left.peer == peer) left.peer = 0;
  }
  m_failures.erase(peer);
  m_slow.erase(peer);
}

// The player couldn't enter the room. Nobody else is sent there until somebody inside has been heard again.
void Matches::Fail(int peer, const std::string& room) {
  Match* match = Find(peer);
  if (!match || match->RoomOf(*match->Find(peer)) != room) return;
  const Person& person = *match->Find(peer);
  if (match->phase == Phase::Running && !person.isThere) m_failures[peer] = person.failures + 1;
  match->refused.insert(peer);
  match->failedAt = m_now;
  Leave(peer);
}

// The new host hears of all bots again: the former host may not have let them in or out.
void Matches::Lead(int peer) {
  Match* match = Find(peer);
  if (!match || match->phase != Phase::Running) return;
  Arrive(*match->Find(peer));
  for (const int id : match->formerBots) m_push(peer, "match_delbot", {{"i", id}});
  for (const Json& bot : match->bots) m_push(peer, "match_newbot", bot);
}

void Matches::Hide(const std::string& room) {
  const auto match = std::ranges::find(m_matches, room, &Match::id);
  if (match != m_matches.end()) match->isHidden = true;
}

Matches::Played Matches::PlayedBy(const Person& person, const Match& match) const {
  return {m_now - person.since, Member(Member(match.mode, "cfg"), "parameters")};
}

std::optional<Matches::Played> Matches::TakeResult(int peer, const Profile& profile, const std::string& room) {
  const auto unpaid = m_unpaid.find(&profile);
  if (unpaid != m_unpaid.end() && unpaid->second.room == room) return m_unpaid.extract(unpaid).mapped().played;
  Match* match = Find(peer);
  Person* member = match ? match->Find(peer) : nullptr;
  if (!member || !member->isThere || std::exchange(member->hasResult, true)) return std::nullopt;
  const auto ended = std::ranges::count(match->people, true, &Person::hasResult);
  if (2 * static_cast<std::size_t>(ended) > match->People()) {
    match->phase = Phase::Over;
    match->isHidden = true;
  }
  return PlayedBy(*member, *match);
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
    if (const Json* weapon = m_tables.Weapon(Int(carried, keys::WeaponId))) add(weapons, Text(*weapon, "sid"));
  };
  for (const Person& member : match.people) {
    const Json& package = member.profile->package;
    for (const char* hand : keys::Hands) addWeapon(Member(package, hand));
    add(abilities, Text(Member(package, keys::Person), keys::Ability));
    teams[Text(package, keys::Id)] = member.team;
  }
  for (const Json& bot : match.bots) {
    for (const Json& weapon : Member(bot, "weapons")) addWeapon(weapon);
  }
  Json settings = Member(match.mode, "cfg");
  settings["scene"] = match.scene;
  settings["bots"] = match.hasBots;
  // The battle begins once min_player_count players are there. So it can't be higher than the number who will come.
  const auto people = static_cast<int>(match.people.size());
  const int heads = match.hasBots ? std::max(people, Int(match.mode, "heads")) : people;
  Json& least = settings["parameters"]["min_player_count"];
  least = std::min(least.is_number() ? least.get<int>() : 1, heads);
  return {{"rn", match.id},    {"gmt", Text(match.mode, "gmt")},
          {"sn", match.scene}, {"wl", weapons},
          {"aa", abilities},   {"ut", teams},
          {"cfg", settings}};
}

// Bots take the places that people leave free, and make the teams equally large.
void Matches::FillUp(Match& match) {
  if (!match.hasBots || match.phase == Phase::Over) return;
  const auto heads = static_cast<std::size_t>(std::max(Int(match.mode, "heads"), 0));
  const auto fill = [&](const std::string& team, std::size_t places) {
    while (match.Bots(team) > places) RemoveBot(match, team);
    while (match.Bots(team) < places) AddBot(match, team);
  };
  if (!Flag(match.mode, "teams")) return fill("none", heads - std::min(heads, match.People()));
  const std::size_t side = std::max({(heads + 1) / 2, match.People("red"), match.People("blue")});
  for (const char* team : {"red", "blue"}) fill(team, side - match.People(team));
}

void Matches::AddBot(Match& match, const std::string& team) {
  const int level = account::Level(m_tables, match.people.front().profile->package);
  Json bot = MakeBot(m_tables, ++match.lastBot, level, match.bots, m_random);
  bot["team"] = team;
  if (match.phase == Phase::Running) PushAll(match, "match_newbot", bot);
  match.bots.push_back(std::move(bot));
}

// Takes out the bot that came last: it has done the least.
void Matches::RemoveBot(Match& match, const std::string& team) {
  const auto last = std::ranges::find_if(match.bots.rbegin(), match.bots.rend(), IsOf(team));
  if (match.phase == Phase::Running) {
    match.formerBots.push_back(std::stoi(Text(*last, "ID")));
    PushAll(match, "match_delbot", {{"i", match.formerBots.back()}});
  }
  match.bots.erase(std::next(last).base());
}

}  // namespace backend
