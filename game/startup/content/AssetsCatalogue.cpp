#include "game/startup/content/AssetsCatalogue.h"

#include <algorithm>

#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

struct Manifest {
  std::vector<std::string> levels;
  std::vector<BundleInfo> items;
};

std::optional<Manifest> ReadManifest(std::string_view text, BundleInfo::BundleType type) {
  Manifest manifest;
  if (text.empty()) {
    CinderLog::LogError("Manifiest is empty");
    return std::nullopt;
  }
  if (!ReadJson(text, manifest)) {
    CinderLog::LogError("Can't parse data from manifiest");
    return std::nullopt;
  }
  constexpr std::int64_t Largest = std::int64_t{4} << 30;  // bytes of a package
  if (std::erase_if(manifest.items, [](const BundleInfo& item) { return item.Size < 0 || item.Size > Largest; })) {
    CinderLog::LogError("The manifiest names packages of impossible sizes");
  }
  for (BundleInfo& item : manifest.items) item.Type = type;
  return manifest;
}

}  // namespace

void AssetsCatalogue::read(std::string_view text, BundleInfo::BundleType type) {
  std::optional<Manifest> manifest = ReadManifest(text, type);
  m_catalogue.clear();
  if (!manifest) return;
  m_catalogue = std::move(manifest->items);
  m_levels = std::move(manifest->levels);
}

// Packages of the added list stand before those that were there.
void AssetsCatalogue::add(std::string_view text, BundleInfo::BundleType type) {
  std::optional<Manifest> manifest = ReadManifest(text, type);
  if (!manifest) return;
  for (BundleInfo& item : manifest->items) {
    const auto isSamePlace = [&item](const BundleInfo& other) { return other.Url == item.Url; };
    const auto old = std::ranges::find_if(
        m_catalogue, [&](const BundleInfo& other) { return isSamePlace(other) && other.Md5 != item.Md5; });
    if (old != m_catalogue.end()) std::erase_if(m_catalogue, isSamePlace);
    m_catalogue.insert(m_catalogue.begin(), std::move(item));
  }
}

std::vector<BundleInfo> AssetsCatalogue::bundlesForLevel(std::string_view level) const {
  auto end = std::ranges::find(m_levels, level);
  if (end != m_levels.end()) ++end;
  std::vector<BundleInfo> found;
  std::ranges::copy_if(m_catalogue, std::back_inserter(found), [&](const BundleInfo& bundle) {
    return std::any_of(m_levels.begin(), end,
                       [&](const std::string& wanted) { return bundle.Url.starts_with(wanted); });
  });
  return found;
}

}  // namespace game
