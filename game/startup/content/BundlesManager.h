#pragma once
#include <map>
#include <unordered_map>

#include "game/startup/content/ContentPackages.h"

namespace game {

class BundlesManager final : public Tracked, public IBundlesManager {
 public:
  void LoadBundle(std::string name, std::string path, std::shared_ptr<Package> bundle) override;
  bool IsBundleLoaded(std::string_view path) const override { return m_bundles.contains(path); }
  std::shared_ptr<Package> FindPackage(std::string_view assetPath) const override;
  std::vector<Tracked*> GetResourceAll(std::string_view path, bool (*fits)(Tracked& loaded)) const override;
  std::string GetBundleURL(std::string_view path, bool isLocal) const override;
  void UnloadAllBundles(bool unloadAllObjects) override;

 private:
  struct Bundle {
    std::string name;
    std::shared_ptr<Package> package;
  };
  std::map<std::string, Bundle, std::less<>> m_bundles;         // by path
  std::unordered_map<std::string, const Bundle*> m_ofResource;  // by asset name in lower case
};

}  // namespace game
