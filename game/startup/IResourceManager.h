#pragma once
#include <string_view>
#include <vector>
#include "engine/assets/Asset.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Assets by path, wherever they are: in the built-in folder, else in a content package. Without extension.
struct IResourceManager {
  virtual ~IResourceManager() = default;
  template <class T> Ref<T> GetResource(std::string_view path);  // none, with an error line
  template <class T> std::vector<Ref<T>> GetResourceAll(std::string_view path);
  template <class T> void GetResourceAsync(std::string_view path, Delegate<Ref<T>> onDone);  // packages only
};

// Remembers what it has loaded. In the registry.
class AssetManager : public BaseGameObject {
 public:
  template <class T> Ref<T> Load(std::string_view path, int photonId);  // photonId: for whom
  template <class T> void LoadAsync(std::string_view path, int photonId, Delegate<Ref<T>> onComplete);
  void Clear();
};

}  // namespace game
