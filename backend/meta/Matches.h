#pragma once
#include <functional>
#include <limits>
#include <list>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "backend/meta/Profiles.h"
#include "backend/meta/Tables.h"
#include "engine/core/Random.h"

namespace backend {

// Brings players together: they wait, one of them makes the battle's room and runs its bots, the others are invited.
// Chooses the bots of each match, and tells every new host of the room about all of them.
class Matches {
 public:
  using Push = std::function<void(int peer, std::string_view name, const Json& content)>;

  Matches(const Tables& tables, Push push, int countdown, std::uint64_t seed);

  void Step(double now);

  // Brings the player into any ordinary match. `isAlone`: nobody else is signed in.
  void Start(int peer, const Profile& profile, bool isAlone = false);
  // Brings the player into a match with the scene, mode and bots of `wish`. False: there is no such mode or scene.
  bool StartCustom(int peer, const Profile& profile, const Json& wish);
  void Leave(int peer);
  void Forget(int peer);  // the client has hung up

  bool IsOnTheWay(int peer);  // the player waits for a match, or hasn't reached its room yet
  void Hear(int peer);        // the client has reported that it is there, as it does every five seconds
  void Ready(int peer, const std::string& room);  // the player is in the room, as its host
  void Join(int peer, const std::string& room);   // the player is in the room
  void Lead(int peer);                            // the player is the host of their room from now on
  void Fail(int peer, const std::string& room);
  void Hide(const std::string& room);  // sends nobody else to this room

  // How long a player was in a match, and the match's rules.
  struct Played {
    double seconds;
    Json rules;
  };
  // Called when the player hands in a result. None: they weren't in that match, or its result was taken before. A
  // player who left without a result, maybe because the connection was lost, may still hand it in before the next
  // match.
  std::optional<Played> TakeResult(int peer, const Profile& profile, const std::string& room);
  void End(int peer);  // shows the client that its match is over

 private:
  static constexpr double Never = std::numeric_limits<double>::infinity();
  struct Person {
    int peer;
    const Profile* profile;
    std::string team;
    double since, heardAt;
    int failures = 0;           // battles in a row that the player couldn't enter, before this match
    std::string told = "Wait";  // the state of the match that the client was told last
    std::string ownRoom = {};   // the room that this player was asked to make; empty once any room is ready
    double calledAt = Never;    // when the player was asked to make a room, or to enter one
    bool isThere = false;       // stands in the battle's room
    bool isAway = false;        // silent, or still on the way: a bot plays instead
    bool hasResult = false;
  };
  enum class Phase { Waiting, AwaitingHost, Running, Over };
  struct Match {
    std::string id;  // also the name of its room, once there is one
    Json mode;
    std::string scene;
    bool hasBots = true, isCustom = false, isHidden = false;
    bool hasNewcomers = false;  // players have come whom the others don't know yet
    bool isSecondTry = false;   // for players who have failed to enter a battle
    Phase phase = Phase::Waiting;
    int countdown = 0;
    double next = 0;  // time of the phase's next step
    std::vector<Person> people;
    std::set<int> refused;   // peers that couldn't enter its room
    double failedAt = -1;    // when a peer last couldn't enter the room
    std::vector<Json> bots;  // their profile packages
    std::vector<int> formerBots;
    int lastBot = 1000;  // id of the bot that came last

    Person* Find(int peer);
    const std::string& RoomOf(const Person& person) const { return person.ownRoom.empty() ? id : person.ownRoom; }
    std::size_t People(std::string_view team = "") const;  // `team` empty: of all teams
    std::size_t Bots(std::string_view team) const;
  };
  Match* Find(int peer);
  Match* FindOpen(int peer, const Profile& profile, const std::function<bool(const Match&)>& fits);
  Match* FindAt(int peer, const std::string& room);
  bool IsHeard(const Person& person) const;
  Played PlayedBy(const Person& person, const Match& match) const;
  void LeaveEnded(int peer);
  Match& Create(const Json& mode, std::string scene, bool hasBots);
  void Enter(Match& match, int peer, const Profile& profile);
  std::string SmallerTeam(const Match& match);
  void Invite(const Match& match, Person& guest);
  void Arrive(Person& person);
  void CountDown(Match& match);
  void ChooseHost(Match& match);
  void AskAllForRooms(Match& match);
  void AskForRoom(const Match& match, Person& host);
  void Begin(Match& match, const std::string& room);
  void MissWhoDoesntCome();

  void Tell(const Match& match, Person& member, std::string state);
  void TellAll(Match& match, const std::string& state);
  void PushAll(Match& match, std::string_view name, const Json& content);

  void Renew(Match& match);
  void FillUp(Match& match);
  void AddBot(Match& match, const std::string& team);
  void RemoveBot(Match& match, const std::string& team);
  Json Describe(const Match& match) const;

  const Tables& m_tables;
  const Push m_push;
  const int m_countdown;
  engine::Random m_random;
  double m_now = 0;
  std::optional<std::size_t> m_turn;  // counts ordinary battles, whose modes and scenes come in turn
  std::list<Match> m_matches;
  std::map<int, int> m_failures;  // by peer: how many battles in a row it couldn't enter
  std::set<int> m_slow;           // peers that let others wait for a room
  struct Unpaid {
    int peer;  // 0: the connection is lost
    std::string room, team;
    Played played;
  };
  std::map<const Profile*, Unpaid> m_unpaid;  // players who left before the result of their battle came
};

}  // namespace backend
