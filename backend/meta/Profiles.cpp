#include "backend/meta/Profiles.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace backend {

namespace {

constexpr double SecondsToNextTry = 10;  // the disk may have room again

int IdOf(const Json& package) { return std::atoi(Text(package, "id").c_str()); }

}  // namespace

Profiles::Profiles(std::filesystem::path folder) : m_folder(std::move(folder)) {
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(m_folder, error)) {
    if (entry.path().extension() == ".json") Load(entry.path());
  }
}

Profiles::~Profiles() {
  for (const auto& [time, profile] : m_toSave) Save(*profile);
}

void Profiles::Load(const std::filesystem::path& file) {
  const auto text = engine::ReadFile(file);
  const auto entry = text ? engine::ParseJson(*text) : std::nullopt;
  const std::string user = entry ? Text(*entry, "user") : "";
  if (user.empty() || !Member(*entry, "package").is_object()) {
    // Somebody may still be able to mend it.
    std::error_code error;
    std::filesystem::rename(file, file.string() + ".broken", error);
    m_lastId = std::max(m_lastId, std::atoi(file.stem().c_str()));
    return engine::Log::Error(file.string() + " can't be read. It is kept as .broken, and its player begins anew");
  }
  m_profiles[user] = {
      .user = user, .package = Member(*entry, "package"), .day = Int(*entry, "day"), .tasks = Member(*entry, "tasks")};
  m_lastId = std::max(m_lastId, IdOf(m_profiles[user].package));
}

bool Profiles::Save(Profile& profile) {
  const Json entry = {
      {"user", profile.user}, {"package", profile.package}, {"day", profile.day}, {"tasks", profile.tasks}};
  const std::filesystem::path file = m_folder / (std::to_string(IdOf(profile.package)) + ".json");
  return engine::WriteFile(file, entry.dump(1));
}

void Profiles::Changed(Profile& profile, double now, double patience) {
  if (now + patience >= profile.saveAt) return;
  m_toSave.erase({profile.saveAt, &profile});
  profile.saveAt = now + patience;
  m_toSave.insert({profile.saveAt, &profile});
}

// Few at once: the disk takes its time, and everybody waits for it.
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

// All begin alike, and friends want to tell each other apart: "Ann", "Ann2".
Profile& Profiles::Add(const std::string& user, Json package) {
  package["id"] = std::to_string(++m_lastId);
  const std::string name = Text(Member(package, "pbi"), "n");
  if (!name.empty() && m_lastId > FirstId) package["pbi"]["n"] = name + std::to_string(m_lastId - FirstId + 1);
  return m_profiles[user] = {.user = user, .package = std::move(package)};
}

}  // namespace backend
