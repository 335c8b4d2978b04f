#pragma once
#include <map>
#include <string>

#include "game/foundation/BaseGameObject.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"

namespace game {

// Loads and keeps assets by path. FindController finds it.
class AssetManager final : public BaseGameObject {
 public:
  void OnCreate() override;

  // None: there is no such asset, or the path was loaded as another kind.
  template <class T> Ref<T> Load(const std::string& path);
  // Calls at once if the asset is known, otherwise once it is loaded. Null: there is no such asset.
  template <class T> void LoadAsync(const std::string& path, Delegate<Ref<T>> onComplete);
  void Clear() { m_loadedResources.clear(); }

 private:
  template <class T> static Ref<T> As(const Ref<Tracked>& loaded) { return loaded ? LoadedAs<T>(*loaded) : nullptr; }
  template <class T> static Ref<Tracked> ToKeep(const Ref<T>& loaded) { return dynamic_cast<Tracked*>(loaded.Get()); }
  static void ReportMissing(const std::string& path);

  LazyInjection<IResourceManager> m_resourceManager;
  std::map<std::string, Ref<Tracked>> m_loadedResources;  // by path
};

template <class T> Ref<T> AssetManager::Load(const std::string& path) {
  Ref<Tracked>& known = m_loadedResources[path];
  if (!known) known = ToKeep(m_resourceManager->GetResource<T>(path));
  return As<T>(known);
}

template <class T> void AssetManager::LoadAsync(const std::string& path, Delegate<Ref<T>> onComplete) {
  if (const Ref<Tracked> known = m_loadedResources[path]) return onComplete(As<T>(known));
  const Delegate<Ref<T>> done = By(this, [this, path, onComplete](Ref<T> loaded) {
    if (!loaded) ReportMissing(path);
    m_loadedResources[path] = ToKeep(loaded);
    onComplete(loaded);
  });
  m_resourceManager->GetResourceAsync<T>(path, done);
}

}  // namespace game
