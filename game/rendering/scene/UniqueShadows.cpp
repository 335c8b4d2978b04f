#include "game/rendering/scene/UniqueShadows.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Camera.h"
#include "engine/render/Pipeline.h"
#include "engine/render/Renderer.h"
#include "game/rendering/pipeline/CinderPipeline.h"

namespace game {
namespace {

constexpr float Exponent = 16;
const ShaderName Buffer = "_UniqueShadowBuffer", Matrix = "_UniqueShadowMatrix", ExponentName = "_UniqueShadowExponent",
                 IsOn = "_Quality_UniqueShadows";

}  // namespace

void UniqueShadows::RegisterComponent(Renderer& renderer) {
  if (std::ranges::find(m_renderers, Ref(renderer)) == m_renderers.end()) m_renderers.push_back(renderer);
}

void UniqueShadows::RemoveComponent(Renderer& renderer) {
  renderer.block.Remove(IsOn);
  std::erase(m_renderers, Ref(renderer));
}

void UniqueShadows::OnEnable() { Rendering::CameraBegins() += {this, &UniqueShadows::ExecuteUniqueShadows}; }

void UniqueShadows::OnDisable() {
  Rendering::CameraBegins() -= {this, &UniqueShadows::ExecuteUniqueShadows};
  Cleanup();
}

void UniqueShadows::Cleanup() {
  if (m_camera) m_camera->Object().Destroy();
  if (m_map) m_map->Destroy();
  for (const Ref<Renderer>& renderer : m_renderers)
    if (renderer) renderer->block.Remove(IsOn);
}

void UniqueShadows::ExecuteUniqueShadows(RenderContext& context, Camera& view) {
  const CinderPipeline* pipeline = CinderPipeline::Current();
  std::erase_if(m_renderers, [](const Ref<Renderer>& renderer) { return !renderer; });
  if (!pipeline || !pipeline->cinderQuality().uniqueShadows || m_renderers.empty()) return Cleanup();
  if (view.kind != Camera::Kind::Game) return;
  const auto& light = pipeline->cinderLighting().GetDominantLight();
  if (!light) return;
  PlaceCamera(Normalized(Vec3(light->toWorld[2])));
  Draw(context);
}

// Lets the camera see the whole group, in the direction of the light.
void UniqueShadows::PlaceCamera(Vec3 light) {
  if (!m_camera) {
    SceneObject& object = SceneObject::Create("Unique Shadows Camera for " + Object().name);
    object.SetActive(false);
    m_camera = object.Add<Camera>();
  }
  Bounds group = m_renderers.front()->WorldBounds();
  for (const Ref<Renderer>& renderer : m_renderers) {
    const Bounds bounds = renderer->WorldBounds();
    group = {glm::min(group.min, bounds.min), glm::max(group.max, bounds.max)};
  }
  const Vec3 half = (group.max - group.min) * 0.5f;
  const float size = m_boundExtend * std::max({half.x, half.y, half.z});
  m_camera->kind = Camera::Kind::Reflection;
  m_camera->orthographic = true;
  m_camera->orthographicSize = size;
  m_camera->aspect = 1;
  m_camera->nearPlane = 0;
  m_camera->farPlane = 2 * size;
  m_camera->Object().SetRotation(LookRotation(light));
  m_camera->Object().SetPosition(group.min + half - light * size);
}

void UniqueShadows::Draw(RenderContext& context) {
  const TextureSettings settings{.width = m_shadowMapSize,
                                 .height = m_shadowMapSize,
                                 .format = Format::R16F,
                                 .depthBits = 16,
                                 .samples = m_antiAliasing};
  if (!m_map) m_map = Texture::Create(settings);
  m_camera->target = m_map;
  const std::optional<CullingSettings> culling = context.Culling(*m_camera);
  if (!culling) return;
  const Culled culled = context.Cull(*culling);
  context.SetCamera(*m_camera);
  constexpr float ScaledDown = 10;  // subtracted from all exponents: the map's half floats hold at most e^11
  CommandBuffer commands("Render Unique Shadows");
  commands.SetGlobal(ExponentName, Exponent);
  commands.SetTarget(m_map);
  commands.ClearTarget(true, true, {std::exp(Exponent - ScaledDown), 1, 1, 1});
  context.Execute(commands);
  context.DrawRenderers(culled, {.passes = {"ShadowCasterESM"}, .lastQueue = 2500});
  const Mat4 toTexture =
      glm::translate(Mat4(1), Vec3(0.5f, 0.5f, 0.5f - m_depthBias)) * glm::scale(Mat4(1), Vec3(0.5f));
  Publish(toTexture * m_camera->Projection() * m_camera->View());
}

// Sets the map on each renderer of this group, not for all shaders: other groups have maps of their own.
void UniqueShadows::Publish(const Mat4& toMap) {
  for (const Ref<Renderer>& renderer : m_renderers) {
    renderer->block.Set(IsOn, 1);
    renderer->block.Set(Buffer, m_map);
    renderer->block.Set(Matrix, toMap);
    renderer->block.Set(ExponentName, Exponent);
  }
}

void UniqueShadowsComponent::OnEnable() {
  m_uniqueShadows = Object().FindInParents<UniqueShadows>();
  const Ref<Renderer> renderer = Object().Find<Renderer>();
  if (m_uniqueShadows && renderer) m_uniqueShadows->RegisterComponent(*renderer);
}

void UniqueShadowsComponent::OnDisable() {
  const Ref<Renderer> renderer = Object().Find<Renderer>();
  if (m_uniqueShadows && renderer) m_uniqueShadows->RemoveComponent(*renderer);
}

static const Registered<UniqueShadows> uniqueShadows;
static const Registered<UniqueShadowsComponent> uniqueShadowsComponent;

}  // namespace game
