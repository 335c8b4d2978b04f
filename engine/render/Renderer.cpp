#include "engine/render/Renderer.h"

#include "engine/render/drawing/RenderWorld.h"

namespace engine {

namespace {

const Registered<MeshRenderer> meshRenderer;
const Registered<LodGroup> lodGroup;
const Registered<Occlusion> occlusion;

bool IsFromFile(const Ref<Material>& material) { return material && !material->path.empty(); }

}  // namespace

const std::vector<Ref<Material>>& Renderer::Materials() {
  if (m_own.empty()) m_own = m_shared;
  for (Ref<Material>& material : m_own) {
    if (!IsFromFile(material)) continue;
    material = CopyAsset(*material);
    m_copies.push_back(material);
  }
  return m_own;
}

Ref<Material> Renderer::FirstMaterial() { return Materials().empty() ? nullptr : Materials().front(); }

void Renderer::SetMaterials(std::vector<Ref<Material>> materials) {
  m_shared = std::move(materials);
  m_own.clear();
}

void Renderer::OnEnable() { RenderWorld::Current().renderers.push_back(this); }

void Renderer::OnDisable() {
  std::erase(RenderWorld::Current().renderers, this);
  m_isVisible = false;
}

void Renderer::OnDestroy() {
  for (const Ref<Material>& copy : m_copies) {
    if (copy) copy->Destroy();
  }
}

LightProbe Renderer::ProbeAt(Vec3 place) const {
  if (probes == Probes::Custom) return customProbe;
  const Ref<SceneLight> light = SceneLight::Current();
  if (light && probes == Probes::Blend) return light->At(place);
  return light ? LightProbe::Between(light->sky, light->ground)
               : LightProbe::Between(SceneLight::Sky, SceneLight::Ground);
}

const std::array<Vec4, 3>& Renderer::Ambient() {
  const Ref<SceneLight> light = SceneLight::Current();
  const Ref<ProbeSet> baked = light ? light->baked : nullptr;
  const Bounds bounds = WorldBounds();
  const Vec3 at = bounds.Middle();
  constexpr float NearEnough = 0.1f;  // metres that a renderer may move before the slow search for its light runs again
  if (probes == Probes::Blend && baked && baked == m_ambientFrom && glm::distance(at, m_ambientAt) < NearEnough) {
    return m_ambient;
  }
  const LightProbe probe = ProbeAt(at);
  for (std::size_t channel = 0; channel < 3; ++channel) {
    const auto& c = probe.c[channel];
    m_ambient[channel] = {c[1], c[2], c[3], c[0]};
  }
  m_ambientAt = at;
  m_ambientFrom = probes == Probes::Blend ? baked : nullptr;
  return m_ambient;
}

const Mesh* MeshRenderer::Geometry(const Camera&, Mat4& toWorld) {
  toWorld = Object().ToWorld();
  return mesh.Get();
}

Bounds MeshRenderer::WorldBounds() const {
  const Bounds local = mesh ? mesh->bounds : Bounds{};
  const Mat4& toWorld = Object().ToWorld();
  if (m_boundsVersion != Object().PoseVersion() || local.min != m_boundsOfMesh.min || local.max != m_boundsOfMesh.max) {
    m_bounds = Transformed(local, toWorld);
    m_boundsOfMesh = local;
    m_boundsVersion = Object().PoseVersion();
  }
  return m_bounds;
}

void LodGroup::OnEnable() { RenderWorld::Current().lodGroups.push_back(this); }
void LodGroup::OnDisable() { std::erase(RenderWorld::Current().lodGroups, this); }

void Occlusion::OnEnable() { RenderWorld::Current().occlusions.push_back(this); }
void Occlusion::OnDisable() { std::erase(RenderWorld::Current().occlusions, this); }

}  // namespace engine
