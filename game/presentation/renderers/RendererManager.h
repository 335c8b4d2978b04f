#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Material;
class Renderer;
class Texture;
struct ShaderName;
}  // namespace engine

namespace game {

class RenderersCollection;
enum class RendererGroup { None = -1, FirstPersone, ThirdPersone };

struct ShaderKeywords {
  static constexpr std::string_view PAINT = "_CUSTOMIZATION_PAINT", PATTERN = "_CUSTOMIZATION_PATTERN";
};

// Stands beside a renderer of a character or weapon, and changes all its materials at once, including the one that
// ChangeMaterial lays over them. A material that lacks the changed value stays as it is.
class RendererManager : public Component {
 public:
  using Materials = std::vector<Ref<Material>>;
  using Filter = std::function<bool(const Material&)>;  // unset: every material

  game::RendererGroup RendererGroup() const { return m_rendererGroup; }
  bool IgnoreSkinning() const;
  engine::Renderer& Renderer() const;

  void EnableKeyword(std::string_view keyword);
  void DisableKeyword(std::string_view keyword);
  void SetShaderPassEnabled(std::string_view pass, bool on);
  void SetFloat(const ShaderName&, float value);
  void SetColor(const ShaderName&, Color color, const Filter& filter = {});
  void SetVector(const ShaderName&, Vec4 vector, const Filter& filter = {});
  void SetTexture(const ShaderName&, Ref<Texture> texture, const Filter& filter = {});

  void SetOverrideMaterials(Materials materials);
  void DisableOverrideMaterials();
  void ChangeMaterial(Ref<Material> material);  // covers all materials with a copy of `material`
  void ResetMaterials();                        // removes the copy that ChangeMaterial made
  void SetVisibleThroughWalls(bool on);

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

  static void Fields(auto&& field) {
    using T = RendererManager;
    field(Names<&T::m_rendererGroup, &T::m_ignoreSkinning>);
    field("m_EnableKeyworkdsOnStart", &T::m_startKeywords);
  }

 private:
  void EnableStartKeywords();
  template <class Change> void ForEach(const Change& change) const;
  void DestroyCopy();

  game::RendererGroup m_rendererGroup = game::RendererGroup::None;
  bool m_ignoreSkinning = false;
  std::vector<std::string> m_startKeywords;
  Materials m_originalMaterials;
  Ref<Material> m_newMaterial;  // the copy made by ChangeMaterial
  Ref<RenderersCollection> m_collection;
};

}  // namespace game
