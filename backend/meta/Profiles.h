#pragma once
#include <cstdint>
#include <filesystem>
#include <limits>
#include <map>
#include <string>

#include "backend/meta/Fields.h"

namespace backend {

struct Profile {
  Json package;          // as the client gets it, without what is worked out when it is sent
  std::int64_t day = 0;  // of the tasks, since 1970
  Json tasks = Json::array();
};

// All profiles, in one file that a person can read and mend. It is written whole, soon after a change, and at the end.
class Profiles {
 public:
  explicit Profiles(std::filesystem::path file);
  ~Profiles() { Save(); }

  Profile* Find(const std::string& user);
  Profile& Add(const std::string& user, Json package);  // gets the next free id

  // What counts is on disk after `patience` seconds.
  void Changed(double now, double patience = 1) { m_saveAt = std::min(m_saveAt, now + patience); }
  void Step(double now);

 private:
  static constexpr double Never = std::numeric_limits<double>::infinity();

  void Load();
  void Save();

  const std::filesystem::path m_file;
  std::map<std::string, Profile> m_profiles;  // by kind and name of the sign-in
  double m_saveAt = Never;
};

}  // namespace backend
