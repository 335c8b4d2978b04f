#pragma once
#include <filesystem>
#include <optional>
#include <string>

#include "engine/core/Files.h"

// Where the game keeps what lasts between its runs: a folder for each account in the user's data home. In a run without
// a person it is a new folder that ends with this object, so that every such run begins alike.
class DataFolder {
 public:
  DataFolder(const std::string& account, bool isFresh) {
    if (isFresh) m_fresh.emplace();
    m_path = isFresh ? m_fresh->Path() : engine::UserDataHome() / "cinderholt" / account;
  }
  const std::filesystem::path& Path() const { return m_path; }

 private:
  std::optional<engine::TemporaryFolder> m_fresh;
  std::filesystem::path m_path;
};
