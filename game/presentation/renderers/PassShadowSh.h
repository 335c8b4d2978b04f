#pragma once
#include <vector>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

class RendererManager;
struct ShadowProbesAsset;

// How much sun falls on a character where it stands.
class PassShadowSh {
 public:
  using Renderers = std::vector<Ref<RendererManager>>;
  // On a map without light probes the renderers are dark until the first update.
  PassShadowSh(Ref<ShadowProbesAsset> data, Ref<SceneObject> at);

  void Update(const Renderers&) const;  // called in each frame
  static void SetShadow(const Renderers&, float light);
  static float smootherstep(float x) { return x * x * x * (x * (6 * x - 15) + 10); }

 private:
  bool HasData() const;

  Ref<ShadowProbesAsset> m_data;
  Ref<SceneObject> m_at;
};

}  // namespace game
