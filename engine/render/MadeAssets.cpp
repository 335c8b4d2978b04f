#include "engine/render/MadeAssets.h"

#include <vector>

#include "engine/core/Engine.h"

namespace engine {

namespace {

struct Made {
  std::vector<Ref<Asset>> assets;

  void Add(Asset& asset) {
    if (assets.size() == assets.capacity()) std::erase(assets, nullptr);
    assets.push_back(asset);
  }
  ~Made() {
    for (const Ref<Asset>& asset : assets) {
      if (asset) asset->Destroy();
    }
  }
};
Global<Made> made;

}  // namespace

void EndWithEngine(Asset& asset) {
  if (Engine::Exists()) made->Add(asset);
}

}  // namespace engine
