#include "game/startup/web/CacheProvider.h"

#include <cstdint>

#include "engine/assets/Record.h"
#include "engine/core/Files.h"
#include "engine/core/PlainText.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";

}  // namespace

CacheProvider::CacheProvider() : CacheProvider(Folders::Data() / "UWStorage") {}

CacheProvider::CacheProvider(std::filesystem::path folder) : m_folder(std::move(folder)) {
  std::error_code error;
  std::filesystem::create_directories(m_folder, error);
  const std::optional<std::string> table = ReadFile(TableOfContents());
  if (table && !ReadJson(*table, m_fileVersions))
    CinderLog::LogWarning("The cache's contents are damaged: it starts anew");
}

std::optional<std::string> CacheProvider::GetBytes(std::string_view name) const {
  return ReadFile(m_folder / Md5(name));
}

std::optional<std::string> CacheProvider::GetBytes(std::string_view name, int version) const {
  return version < 0 || version == GetVersion(name) ? GetBytes(name) : std::nullopt;
}

int CacheProvider::GetVersion(std::string_view name) const {
  const auto entry = m_fileVersions.find(Md5(name));
  return entry == m_fileVersions.end() ? -1 : entry->second;
}

// Writes the data before the table: if the game ends in between, the new version is only fetched again. The other way
// round, old data would count as the new version.
void CacheProvider::SetBytes(std::string_view name, int version, std::string_view bytes) {
  if (!WriteFile(m_folder / Md5(name), bytes)) return;
  m_fileVersions[Md5(name)] = version;
  WriteFile(TableOfContents(), std::string(ByteOrderMark) + WriteJson(m_fileVersions));
}

void CacheProvider::ClearCache(std::string_view name) {
  std::error_code error;
  std::filesystem::remove(m_folder / Md5(name), error);
  m_fileVersions.erase(Md5(name));
}

void CacheProvider::ClearCache() {
  std::error_code error;
  std::filesystem::remove_all(m_folder, error);
  std::filesystem::create_directories(m_folder, error);
  m_fileVersions.clear();
}

std::string CacheName(std::string_view url) {
  std::uint32_t sums[] = {5381, 5381};
  int place = 0;
  for (const char16_t unit : ToUtf16(url)) {
    if (unit == 0) break;
    std::uint32_t& sum = sums[place++ % 2];
    sum = sum * 33 ^ unit;
  }
  return std::to_string(static_cast<std::int32_t>(sums[0] + sums[1] * 1566083941u));
}

}  // namespace game
