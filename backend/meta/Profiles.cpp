#include "backend/meta/Profiles.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace backend {

namespace {

constexpr int FirstId = 10001;  // bots have ids below

}  // namespace

Profiles::Profiles(std::filesystem::path file) : m_file(std::move(file)) { Load(); }

void Profiles::Load() {
  const auto text = engine::ReadFile(m_file);
  if (!text) return;
  const auto document = engine::ParseJson(*text);
  if (!document || !document->is_object()) {
    // Somebody may still be able to mend it.
    std::error_code error;
    std::filesystem::rename(m_file, m_file.string() + ".broken", error);
    return engine::Log::Error(m_file.string() + " can't be read. It is kept as .broken, and everybody begins anew");
  }
  for (const auto& [user, entry] : document->items()) {
    if (!Member(entry, "package").is_object()) continue;
    m_profiles[user] = {Member(entry, "package"), Int(entry, "day"), Member(entry, "tasks")};
  }
}

void Profiles::Save() {
  if (m_saveAt == Never) return;
  m_saveAt = Never;
  Json document = Json::object();
  for (const auto& [user, profile] : m_profiles) {
    document[user] = {{"package", profile.package}, {"day", profile.day}, {"tasks", profile.tasks}};
  }
  if (!engine::WriteFile(m_file, document.dump(1))) engine::Log::Error(m_file.string() + " can't be written");
}

void Profiles::Step(double now) {
  if (now >= m_saveAt) Save();
}

Profile* Profiles::Find(const std::string& user) {
  const auto found = m_profiles.find(user);
  return found == m_profiles.end() ? nullptr : &found->second;
}

Profile& Profiles::Add(const std::string& user, Json package) {
  int id = FirstId;
  for (const auto& [name, profile] : m_profiles) id = std::max(id, std::atoi(Text(profile.package, "id").c_str()) + 1);
  package["id"] = std::to_string(id);
  return m_profiles[user] = {.package = std::move(package)};
}

}  // namespace backend
