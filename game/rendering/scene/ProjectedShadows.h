#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class ParticleSystem;
class Texture;
}  // namespace engine

namespace game {

// Darkens particles where the map would shade them, by a prepared picture of the shadows at that place.
class ShadowCookieProjector : public Component {
 public:
  void ForceRecalculateMatrix();  // call it after the projector has moved
  void PassToRenderers() const;   // call it after ForceRecalculateMatrix

  const Ref<SceneObject>& ParticlesTransform() const { return m_particlesTransform; }

  void OnStart() override;
  static void Fields(auto&& field) {
    using T = ShadowCookieProjector;
    field(Names<&T::m_shadowCookie, &T::m_nearClipPlane, &T::m_farClipPlane, &T::m_ortographicSize,
                &T::m_particleSystemRenderers, &T::m_particlesTransform>);
  }

 private:
  Ref<Texture> m_shadowCookie;
  float m_nearClipPlane = 0.1f, m_farClipPlane = 10, m_ortographicSize = 1;
  std::vector<Ref<ParticleSystem>> m_particleSystemRenderers;
  Ref<SceneObject> m_particlesTransform;
  Mat4 m_fullShadowMatrix{1};
};

// Gives all shaders the shadows of the whole map: a coarse picture that was prepared once.
class LowResShadowBaker : public Component {
 public:
  void Load() const;
  Mat4 CalculateMatrix() const;  // from the world to the picture

  void OnStart() override { Load(); }
  void OnDestroy() override;
  static void Fields(auto&& field) {
    using T = LowResShadowBaker;
    field(Names<&T::m_lowResShadow, &T::m_nearClipPlane, &T::m_farClipPlane, &T::m_ortographicSize, &T::m_aspectRatio,
                &T::m_exponentialFactor>);
  }

 private:
  Ref<Texture> m_lowResShadow;
  float m_nearClipPlane = 0.1f, m_farClipPlane = 10, m_ortographicSize = 1, m_aspectRatio = 1;
  float m_exponentialFactor = 42;
};

}  // namespace game
