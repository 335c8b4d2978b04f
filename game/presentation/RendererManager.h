#pragma once
#include <functional>
#include <string_view>
#include <vector>
#include "game/player/PlayerComponent.h"

namespace engine {
class Material;
class Renderer;
class Texture;
struct ShaderName;
}  // namespace engine

namespace game {

class RenderersCollection;
enum class RendererGroup { None = -1, FirstPersone, ThirdPersone };

// Stands beside a renderer of a character and changes all its materials at once. What one of them lacks, it keeps as it is.
class RendererManager : public Component {
 public:
  using Filter = std::function<bool(const Material&)>;  // none: every material
  game::RendererGroup RendererGroup() const;
  bool IgnoreSkinning() const;
  engine::Renderer& Renderer() const;

  void EnableKeyword(std::string_view);
  void DisableKeyword(std::string_view);
  void SetShaderPassEnabled(std::string_view pass, bool);
  void SetFloat(const ShaderName&, float);
  void SetColor(const ShaderName&, Color, const Filter& = {});
  void SetVector(const ShaderName&, Vec4, const Filter& = {});
  void SetTexture(const ShaderName&, Ref<Texture>, const Filter& = {});

  void SetOverrideMaterials(std::vector<Ref<Material>>);
  void DisableOverrideMaterials();
  void ChangeMaterial(Ref<Material>);  // to a copy of it
  void ResetMaterials();
  void SetVisibleThroughWalls(bool);
};

class RenderersCollection : public PlayerComponent {
 public:
  const std::vector<Ref<RendererManager>>& Renderers() const;
  void RegisterRenderer(RendererManager&);
  void RemoveRenderer(RendererManager&);
  Event<> NewRendererRegistred;
};

}  // namespace game
