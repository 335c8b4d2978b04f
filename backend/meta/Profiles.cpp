#include "backend/meta/Profiles.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <stdexcept>

#include "backend/meta/ProfileKeys.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace backend {

namespace {

constexpr double SecondsToNextTry = 10;  // after a failure to write: the disk may have room again

// Members that are missing or of another type get a newcomer's value: else the player could never sign in again.
void Mend(Json& package, const Json& newcomer) {
  for (const auto& [key, value] : newcomer.items()) {
    Json& own = package[key];
    if (own.type() != value.type() && !(own.is_number() && value.is_number())) own = value;
    if (value.is_object()) Mend(own, value);
  }
}

// Lets only one server use the folder: two would write over each other's players. The system frees the lock when its
// process ends, killed or not.
int Lock(const std::filesystem::path& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  const int lock = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return lock;
  close(lock);
  throw std::runtime_error(folder.string() + " is in use: its game or server is still running");
}

}  // namespace

Profiles::Profiles(std::filesystem::path folder, Json newcomer)
    : m_folder(std::move(folder)), m_lock(Lock(m_folder)), m_newcomer(std::move(newcomer)) {
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(m_folder, error)) {
    if (entry.path().extension() == ".json") Load(entry.path());
  }
}

Profiles::~Profiles() {
  for (const auto& [time, profile] : m_toSave) Save(*profile);
  close(m_lock);
}

void Profiles::Load(const std::filesystem::path& file) {
  const auto text = engine::ReadFile(file);
  const auto entry = text ? engine::ParseJson(*text) : std::nullopt;
  const std::string user = entry ? Text(*entry, "user") : "";
  m_lastId = std::max(m_lastId, std::atoi(file.stem().c_str()));
  if (user.empty() || Text(Member(*entry, "package"), keys::Id) != file.stem()) {
    // A damaged file is kept for whoever can mend it. A file that isn't named by its player's id is a copy, and
    // may be old.
    std::error_code error;
    std::filesystem::rename(file, file.string() + ".broken", error);
    return engine::Log::Error(file.string() + " can't be read, or is a copy. It is kept as .broken");
  }
  m_profiles[user] = {.user = user,
                      .package = Member(*entry, "package"),
                      .since = Number(*entry, "since"),
                      .day = Int(*entry, "day"),
                      .tasks = Member(*entry, "tasks")};
  Mend(m_profiles[user].package, m_newcomer);
}

bool Profiles::Save(Profile& profile) {
  const Json entry = {{"user", profile.user},
                      {"package", profile.package},
                      {"since", profile.since},
                      {"day", profile.day},
                      {"tasks", profile.tasks}};
  return engine::WriteFile(m_folder / (Text(profile.package, keys::Id) + ".json"), entry.dump(1));
}

void Profiles::Changed(Profile& profile, double now, double patience) {
  if (now + patience >= profile.saveAt) return;
  m_toSave.erase({profile.saveAt, &profile});
  profile.saveAt = now + patience;
  m_toSave.insert({profile.saveAt, &profile});
}

// Writes few profiles at once: the disk takes its time, and everybody waits for it.
void Profiles::Step(double now) {
  constexpr int Most = 4;
  for (int i = 0; i < Most && !m_toSave.empty() && m_toSave.begin()->first <= now; ++i) {
    Profile& profile = *m_toSave.extract(m_toSave.begin()).value().second;
    profile.saveAt = Profile::Never;
    if (!Save(profile)) Changed(profile, now, SecondsToNextTry);
  }
}

Profile* Profiles::Find(const std::string& user) {
  const auto found = m_profiles.find(user);
  return found == m_profiles.end() ? nullptr : &found->second;
}

// All newcomers get the same name; a number behind it lets friends tell each other apart: "Ann", "Ann2".
Profile& Profiles::Add(const std::string& user) {
  Json package = m_newcomer;
  package[keys::Id] = std::to_string(++m_lastId);
  const std::string name = Text(Member(package, keys::Person), keys::Name);
  if (!name.empty() && m_lastId > FirstId)
    package[keys::Person][keys::Name] = name + std::to_string(m_lastId - FirstId + 1);
  return m_profiles[user] = {.user = user, .package = std::move(package)};
}

}  // namespace backend
