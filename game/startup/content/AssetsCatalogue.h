#pragma once
#include "game/startup/content/ContentPackages.h"

namespace game {

// What the manifests say that there is.
class AssetsCatalogue {
 public:
  void read(std::string_view manifest, BundleInfo::BundleType type);      // in place of what was there
  void add(std::string_view manifest, BundleInfo::BundleType type);       // another digest replaces the package
  std::vector<BundleInfo> bundlesForLevel(std::string_view level) const;  // of this level and those before it

 private:
  std::vector<BundleInfo> m_catalogue;
  std::vector<std::string> m_levels;  // in loading order
};

}  // namespace game
