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

// Gives a character or a thing a finer shadow of its own, which falls on itself. Its renderers register by the
// component below, which stands beside each of them.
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
  void Cleanup();  // takes the shadow from all renderers

  int m_shadowMapSize = 512, m_antiAliasing = 4;
  float m_depthBias = 0, m_boundExtend = 1.125f;  // boundExtend: the shadow's area, in sizes of the group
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
