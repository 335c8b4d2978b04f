#pragma once
#include <functional>
#include <list>
#include <string>
#include <string_view>
#include <vector>

#include "backend/meta/Profiles.h"
#include "backend/meta/Tables.h"
#include "engine/core/Random.h"

namespace backend {

// Brings players together: they wait, one of them makes the battle's room and runs its bots, the others are invited.
class Matches {
 public:
  using Push = std::function<void(int peer, std::string_view name, const Json& content)>;

  Matches(const Tables& tables, Push push, int countdown, std::uint64_t seed);

  // "name-": what begins the names of all matches, so that no room is ever called as an earlier one was.
  void SetPrefix(std::string prefix) { m_prefix = std::move(prefix); }
  void Step(double now);

  void Start(int peer, const Profile& profile);                          // into any ordinary match
  void StartCustom(int peer, const Profile& profile, const Json& wish);  // by scene, mode and bots
  void Leave(int peer);

  void Ready(int peer);  // the host is in the room that it has made
  void Join(int peer);   // a guest is in it
  void Fail(int peer, const std::string& room);
  void SetMaster(int peer);
  void Hide(int peer, const std::string& room);  // nobody comes any more

  // Whether the player's result counts: once a match.
  bool TakeResult(int peer);
  void End(int peer);  // shows the client that its match is over

 private:
  struct Person {
    int peer;
    const Profile* profile;
    std::string team;
    std::string told;  // the last state of the match that it knows
    bool hasResult = false;
  };
  enum class Phase { Waiting, AwaitingHost, Running };
  struct Match {
    std::string id;  // also the name of its room
    Json mode;
    std::string scene;
    bool hasBots = true, isCustom = false, isHidden = false;
    Phase phase = Phase::Waiting;
    int countdown = 0;
    double next = 0;             // when the phase goes on
    std::vector<Person> people;  // the first one hosts
    int master = 0;              // peer
    std::vector<Json> bots;      // packages
    int lastBot = 1000;          // id

    Person* Find(int peer);
    std::size_t Heads(std::string_view team) const;
    std::string SmallerTeam() const;
  };

  Match* Find(int peer);
  void LeaveEnded(int peer);
  void StartAny(int peer, const Profile& profile);
  Match& Create(const Json& mode, std::string scene, bool hasBots);
  void Enter(Match& match, int peer, const Profile& profile);
  void EnterRunning(Match& match, Person& newcomer);
  std::string MakeWay(Match& match, const Person& newcomer);
  void Invite(const Match& match, Person& guest);
  void AskHost(Match& match);
  void CountDown(Match& match);
  void Tell(const Match& match, Person& member, std::string state);
  void TellAll(Match& match, const std::string& state);

  Json Describe(const Match& match) const;
  void AddBots(Match& match);

  const Tables& m_tables;
  const Push m_push;
  const int m_countdown;
  engine::Random m_random;
  std::string m_prefix = "match-";
  double m_now = 0;
  int m_lastMatch = 0;
  std::size_t m_nextMode = 0;
  std::list<Match> m_matches;
};

}  // namespace backend
