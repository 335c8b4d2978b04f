#pragma once
#include "game/startup/content/ContentPackages.h"

namespace game {

class AssetsCatalogue final : public Tracked, public IAssetsCatalogue {
 public:
  void read(std::string_view manifest, BundleInfo::BundleType type) override;
  void add(std::string_view manifest, BundleInfo::BundleType type) override;
  std::vector<BundleInfo> bundlesForLevel(std::string_view level) const override;

 private:
  std::vector<BundleInfo> m_catalogue;
  std::vector<std::string> m_levels;  // in loading order
};

}  // namespace game
