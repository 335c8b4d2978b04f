#pragma once
#include <vector>
#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

class RendererManager;

struct ShadowProbesAsset : Asset {
  std::vector<float> shadowProbe;  // one for each light probe of the map: 0 shadow, 1 light
  static void Fields(auto&& field) { field(Names<&ShadowProbesAsset::shadowProbe>); }
};

// A map's own light and colours.
class CinderGraphicsController : public Component {
 public:
  Ref<ShadowProbesAsset> ShadowProbesData() const;
};

// How much sun falls on a character where it stands.
class PassShadowSh {
 public:
  PassShadowSh(Ref<ShadowProbesAsset>, Ref<SceneObject> at);
  void Update(const std::vector<Ref<RendererManager>>&);  // every frame
};

}  // namespace game
