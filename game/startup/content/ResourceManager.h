#pragma once
#include "game/foundation/IResourceManager.h"
#include "game/startup/content/ContentPackages.h"

namespace game {

class ResourceManager final : public Tracked, public IResourceManager {
 public:
  explicit ResourceManager(Ref<IBundlesManager> bundleManager) : m_bundleManager(bundleManager) {}

 protected:
  Tracked* Find(std::string_view path, Extensions extensions, Fits fits) override;
  std::vector<Tracked*> FindAllPacked(std::string_view path, Fits fits) override {
    return m_bundleManager->GetResourceAll(path, fits);
  }
  void FindPacked(std::string_view path, Extensions extensions, Fits fits, std::function<void(Tracked*)> done) override;

 private:
  Ref<IBundlesManager> m_bundleManager;
};

}  // namespace game
