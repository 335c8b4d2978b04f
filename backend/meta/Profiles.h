#pragma once
#include <cstdint>
#include <filesystem>
#include <limits>
#include <map>
#include <set>
#include <string>

#include "backend/meta/Fields.h"

namespace backend {

struct Profile {
  static constexpr double Never = std::numeric_limits<double>::infinity();

  std::string user;      // kind and name of the sign-in, like "DeviceId:phone_1"
  Json package;          // as the client gets it, but without what account::Complete adds
  double since = 0;      // UTC of the first sign-in; some offers end a certain time after it; 0: not known
  std::int64_t day = 0;  // when the current tasks were given, in days since 1970
  Json tasks = Json::array();
  double saveAt = Never;
  int peer = 0;         // of the client that is signed in as this player; 0: none
  std::string version;  // of the client's game: the room server lets only equal versions meet
  // The battle that was paid last, and what the player was told of it.
  std::pair<std::string, Json> lastReward;
};

// All profiles, each in a file that a person can read and mend: "10001.json". They are written soon after a change, and
// at the end.
class Profiles {
 public:
  // Somebody new begins with `newcomer`. Throws when another server has this folder.
  Profiles(std::filesystem::path folder, Json newcomer);
  ~Profiles();

  Profile* Find(const std::string& user);
  Profile& Add(const std::string& user);  // gets the next free id

  // The profile is saved `patience` seconds later, with all that has changed until then.
  void Changed(Profile& profile, double now, double patience = 1);
  void Step(double now);

 private:
  void Load(const std::filesystem::path& file);
  bool Save(Profile& profile);

  static constexpr int FirstId = 10001;  // bots have ids below

  const std::filesystem::path m_folder;
  const int m_lock;
  const Json m_newcomer;
  std::map<std::string, Profile> m_profiles;  // by user
  int m_lastId = FirstId - 1;
  std::set<std::pair<double, Profile*>> m_toSave;  // by Profile::saveAt
};

}  // namespace backend
