#pragma once
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "game/foundation/Game.h"

namespace game {

// Answers of servers kept on disk, each under a name and with one version.
class CacheProvider {
 public:
  explicit CacheProvider(std::filesystem::path folder);  // makes the folder if it is missing
  CacheProvider();                                       // "UWStorage" in the data folder

  std::optional<std::string> GetBytes(std::string_view name) const;               // of whatever version
  std::optional<std::string> GetBytes(std::string_view name, int version) const;  // below 0: whatever version
  int GetVersion(std::string_view name) const;                                    // -1: there is none
  void SetBytes(std::string_view name, int version, std::string_view bytes);
  void ClearCache(std::string_view name);
  void ClearCache();

 private:
  std::filesystem::path TableOfContents() const { return m_folder / "content.json"; }

  std::filesystem::path m_folder;
  std::map<std::string, int> m_fileVersions;  // by file name, which is the digest of the entry's name
};

// The name under which the answer from `url` is kept. Files on devices are named after it, so it must stay the same.
std::string CacheName(std::string_view url);

}  // namespace game
