#include <map>
#include <memory>

#include "game/foundation/ControllersManager.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/weapons/WeaponInstantiationManager.h"

namespace game {
namespace {

std::string_view Suffix(WeaponVisionType type) {
  switch (type) {
    case WeaponVisionType::FirstPerson: return "_FPS";
    case WeaponVisionType::ThirdPerson: return "_TPS";
    default: return "_SHP";
  }
}

class WeaponFactory final : public Tracked, public IWeaponFactory {
 public:
  explicit WeaponFactory(Ref<IResourceManager> resources) : m_resourceManager(resources) {}
  ~WeaponFactory() override {
    for (const auto& [request, onComplete] : std::exchange(m_loading, {})) onComplete(nullptr);
  }

  void GetWeapon(std::string_view name, WeaponVisionType type, OperationPriority priority,
                 Delegate<Ref<SceneObject>> onComplete) override {
    const int request = ++m_lastRequest;
    m_loading[request] = onComplete;
    m_resourceManager->GetResourceAsync<SceneObject>(Format("Weapons/{0}/{0}{1}", name, Suffix(type)),
                                                     By(this, [this, request, priority](Ref<SceneObject> loaded) {
                                                       const auto asked = m_loading.extract(request);
                                                       const auto maker = FindController<WeaponInstantiationManager>();
                                                       if (!maker) return asked.mapped()(nullptr);
                                                       maker->InstantiateAsync(loaded, priority, asked.mapped());
                                                     }));
  }

  Ref<IWeaponPreset> GetWeaponPreset(std::string_view name) override {
    const auto [entry, isNew] = m_presets.try_emplace(std::string(name));
    if (isNew) entry->second = LoadPreset(name);
    return dynamic_cast<IWeaponPreset*>(entry->second.get());
  }

 private:
  // Loads a copy, since the server's values change the preset.
  std::unique_ptr<Asset> LoadPreset(std::string_view name) const {
    const auto asset = m_resourceManager->GetResource<Asset>(Format("Weapons/{0}/{0}", name));
    if (!asset) CinderLog::LogError("Unable to get weapon preset for {0}", name);
    if (dynamic_cast<IWeaponPreset*>(asset.Get())) return std::unique_ptr<Asset>(&CopyAsset(*asset));
    CinderLog::LogError("Unable to load weapon preset for {0}", name);
    return nullptr;
  }

  const Ref<IResourceManager> m_resourceManager;
  std::map<int, Delegate<Ref<SceneObject>>> m_loading;  // who waits for a weapon, by number of the request
  int m_lastRequest = 0;
  std::map<std::string, std::unique_ptr<Asset>> m_presets;  // null: there is no such weapon
};

}  // namespace

void WeaponFactoryInit(IIoC& ioc) { ioc.Register<IWeaponFactory, WeaponFactory, IResourceManager>(); }

}  // namespace game
