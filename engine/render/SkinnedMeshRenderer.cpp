#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Branch.h"
#include "engine/render/Renderer.h"
#include "engine/render/drawing/RenderWorld.h"

namespace engine {

namespace {

const Registered<SkinnedMeshRenderer> registered;

std::vector<Bounds> BoundsOfBones(const MeshData& mesh) {
  std::vector<Bounds> bounds(std::max<std::size_t>(mesh.bones.size(), 1), NoBounds);
  for (const Vertex& v : mesh.vertices) {
    bounds[v.bone] = Joined(bounds[v.bone], {v.position, v.position});
  }
  return bounds;
}

}  // namespace

void SkinnedMeshRenderer::FindBones() const {
  if (m_boundsOf == mesh->Id()) return;
  m_boundsOf = mesh->Id();
  m_boneBounds = BoundsOfBones(*mesh);
  m_posed.vertices = mesh->vertices;
  // The corners at rest: by them paint and patterns keep their places on the body.
  for (Vertex& vertex : m_posed.vertices) vertex.uv1 = Vec4(vertex.position, 1);
  m_posed.indices = mesh->indices;
  m_posed.Update();
  m_found.assign(mesh->bones.size(), nullptr);
  if (!bones.empty() || mesh->bones.empty()) return;
  SceneObject* above = &Object();
  const auto isNowhere = [&](const MeshBone& bone) { return !Branch::Find(*above, bone.name); };
  while (above && std::ranges::all_of(mesh->bones, isNowhere)) above = above->Parent().Get();
  for (std::size_t i = 0; above && i < mesh->bones.size(); ++i) {
    m_found[i] = Branch::Find(*above, mesh->bones[i].name);
  }
}

// For each bone the matrix from the mesh at rest to the world.
std::vector<Mat4> SkinnedMeshRenderer::BonePoses() const {
  FindBones();
  const std::vector<Ref<SceneObject>>& found = bones.empty() ? m_found : bones;
  std::vector<Mat4> poses(m_boneBounds.size(), Object().ToWorld());
  for (std::size_t i = 0; i < std::min(mesh->bones.size(), found.size()); ++i) {
    if (found[i]) poses[i] = glm::translate(found[i]->ToWorld(), -mesh->bones[i].position);
  }
  return poses;
}

Bounds SkinnedMeshRenderer::WorldBounds() const {
  if (!mesh) return {Object().Position(), Object().Position()};
  const std::vector<Mat4> poses = BonePoses();
  std::optional<Bounds> all;
  for (std::size_t i = 0; i < poses.size(); ++i) {
    if (m_boneBounds[i].min.x > m_boneBounds[i].max.x) continue;  // no corner hangs on this bone
    const Bounds one = Transformed(m_boneBounds[i], poses[i]);
    all = all ? Joined(*all, one) : one;
  }
  return all.value_or(Bounds{Object().Position(), Object().Position()});
}

// Poses the corners once, since outline, shadow and further lights draw the same ones.
const Mesh* SkinnedMeshRenderer::Geometry(const Camera&, Mat4& toWorld) {
  toWorld = Mat4(1);
  if (!mesh) return nullptr;
  if (m_posedIn == RenderWorld::Current().Number()) return &m_posed;
  m_posedIn = RenderWorld::Current().Number();

  const std::vector<Mat4> poses = BonePoses();
  const std::vector<Vertex>& rest = mesh->vertices;
  for (std::size_t i = 0; i < rest.size(); ++i) {
    const Mat4& pose = poses[rest[i].bone];
    m_posed.vertices[i].position = Vec3(pose * Vec4(rest[i].position, 1));
    m_posed.vertices[i].normal = glm::mat3(pose) * rest[i].normal;
  }
  m_posed.Move();
  return &m_posed;
}

}  // namespace engine
