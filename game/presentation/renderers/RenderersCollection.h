#pragma once
#include <optional>
#include <vector>

#include "game/player/PlayerComponent.h"
#include "game/presentation/renderers/PassShadowSh.h"

namespace engine {
class Material;
struct ShaderName;
}  // namespace engine

namespace game {

// All renderers of one player. They register and leave by themselves.
class RenderersCollection : public PlayerComponent {
 public:
  const std::vector<Ref<RendererManager>>& Renderers() const { return m_renderers; }
  void RegisterRenderer(RendererManager& renderer);
  void RemoveRenderer(RendererManager& renderer);
  Event<> NewRendererRegistred;

  void SetColor(const ShaderName&, Color color);
  void SetFloat(const ShaderName&, float value);
  void SetVector(const ShaderName&, Vec4 vector);
  void Show(bool on);  // also renderers that come later
  // Covers all that the player wears and holds with a copy of the material, until SetDefaultMaterials; also what the
  // player puts on later. Returns the copy, for callers that change its values.
  Ref<Material> ChangeMaterials(Ref<Material> material);
  void SetDefaultMaterials();

  void OnEnable() override;
  void OnDestroy() override;
  void OnPlayerInitialized() override;
  void OnPlayerUnInitialized() override;

 private:
  void UpdateNonBeh();

  std::vector<Ref<RendererManager>> m_renderers;
  Ref<Material> m_cover;
  bool m_isShown = true;
  std::optional<PassShadowSh> m_shadowProbesCalculator;
  Ref<SceneObject> m_cameraHolder;  // the local player's
};

}  // namespace game
