#include "game/rendering/scene/ProjectedShadows.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/ParticleSystem.h"

namespace game {

namespace {

const ShaderName lowResShadows = "_Quality_LowResShadows";

Mat4 ViewFrom(const SceneObject& object) {
  const Mat4 place = glm::translate(Mat4(1), object.Position()) * glm::mat4_cast(object.Rotation());
  return glm::inverse(place * glm::scale(Mat4(1), Vec3(1, 1, -1)));
}

// Moves -1..1 to 0..1 on the axes that are given.
Mat4 ToTexture(Vec3 axes) { return glm::translate(Mat4(1), axes * 0.5f) * glm::scale(Mat4(1), Vec3(1) - axes * 0.5f); }

}  // namespace

void ShadowCookieProjector::ForceRecalculateMatrix() {
  const float size = m_ortographicSize;
  const Mat4 projection = glm::ortho(-size, size, -size, size, m_nearClipPlane, m_farClipPlane);
  m_fullShadowMatrix = ToTexture({1, 1, 0}) * projection * ViewFrom(Object());
}

void ShadowCookieProjector::PassToRenderers() const {
  for (const Ref<ParticleSystem>& particles : m_particleSystemRenderers) {
    if (!particles) continue;
    particles->block.Set("_ShadowCookie", m_shadowCookie);
    particles->block.Set("_ShadowCookieMatrix", m_fullShadowMatrix);
  }
}

void ShadowCookieProjector::OnStart() {
  ForceRecalculateMatrix();
  PassToRenderers();
}

Mat4 LowResShadowBaker::CalculateMatrix() const {
  const float height = m_ortographicSize, width = height * m_aspectRatio;
  const Mat4 projection = glm::ortho(-width, width, -height, height, m_nearClipPlane, m_farClipPlane);
  return ToTexture(Vec3(1)) * projection * ViewFrom(Object());
}

void LowResShadowBaker::Load() const {
  ShaderValues& globals = Shaders::Globals();
  globals.Set("_LowResShadowExponent", m_exponentialFactor);
  globals.Set("_LowResShadow", m_lowResShadow);
  globals.Set("_LowResShadowMatrix", CalculateMatrix());
  globals.Set(lowResShadows, 1);
}

void LowResShadowBaker::OnDestroy() { Shaders::Globals().Set(lowResShadows, 0); }

static const Registered<ShadowCookieProjector> cookie;
static const Registered<LowResShadowBaker> baker;

}  // namespace game
