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

// All renderers of one player. They enter and leave by themselves.
class RenderersCollection : public PlayerComponent {
 public:
  const std::vector<Ref<RendererManager>>& Renderers() const { return m_renderers; }
  void RegisterRenderer(RendererManager& renderer);
  void RemoveRenderer(RendererManager& renderer);
  Event<> NewRendererRegistred;

  void SetColor(const ShaderName&, Color color);
  void SetFloat(const ShaderName&, float value);
  void SetVector(const ShaderName&, Vec4 vector);
  void Show(bool on);  // what comes later, too
  // Covers all that the player wears and holds with one copy of it, also what comes later, until SetDefaultMaterials. Who
  // changes that copy changes nothing below it.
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
  Ref<SceneObject> m_cameraHolder;  // of the local player
};

}  // namespace game
