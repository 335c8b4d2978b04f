#include "game/presentation/renderers/PassShadowSh.h"

#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/rendering/CinderGraphicsController.h"

namespace game {

PassShadowSh::PassShadowSh(Ref<ShadowProbesAsset> data, Ref<SceneObject> at) : m_data(data), m_at(at) {
  const Ref<SceneLight> light = SceneLight::Current();
  if (HasData() && m_at && !(light && light->baked)) {
    SetShadow(m_at->FindAllInChildren<RendererManager>(Which::All), 0);
  }
}

bool PassShadowSh::HasData() const { return m_data && !m_data->shadowProbe.empty(); }

void PassShadowSh::Update(const Renderers& renderers) const {
  if (!m_at || !HasData()) return;
  const Ref<SceneLight> light = SceneLight::Current();
  SetShadow(renderers, light ? light->Mix(m_at->Position(), m_data->shadowProbe) : 1);
}

void PassShadowSh::SetShadow(const Renderers& renderers, float light) {
  static const ShaderName direct = "_DirectDiffuseShadowProbe", indirect = "_IndirectSpecularShadowProbe";
  const float share = smootherstep(light);
  for (const Ref<RendererManager>& renderer : renderers) {
    if (!renderer) continue;
    renderer->SetFloat(direct, share);
    renderer->SetFloat(indirect, 0.7f * share + 0.3f);
  }
}

}  // namespace game
