#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Camera;
class RenderContext;
class Renderer;
class Texture;
}  // namespace engine

namespace game {

// Gives a character or a thing a finer shadow of its own, which falls on itself. Beside each of its renderers stands a
// UniqueShadowsComponent, which registers the renderer here.
class UniqueShadows final : public Component {
 public:
  void RegisterComponent(Renderer& renderer);
  void RemoveComponent(Renderer& renderer);

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&& field) {
    using T = UniqueShadows;
    field(Names<&T::m_shadowMapSize, &T::m_antiAliasing, &T::m_depthBias, &T::m_boundExtend>);
  }

 private:
  void ExecuteUniqueShadows(RenderContext& context, Camera& view);
  void PlaceCamera(Vec3 light);
  void Draw(RenderContext& context);
  void Publish(const Mat4& toMap);
  void Cleanup();  // removes the shadow from all renderers

  int m_shadowMapSize = 512, m_antiAliasing = 4;
  float m_depthBias = 0;
  float m_boundExtend = 1.125f;  // how wide an area the shadow map shows; 1: just the renderers
  std::vector<Ref<Renderer>> m_renderers;
  Ref<Camera> m_camera;
  Ref<Texture> m_map;
};

class UniqueShadowsComponent final : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<UniqueShadows> m_uniqueShadows;
};

}  // namespace game
