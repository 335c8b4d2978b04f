#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace engine {

class Camera;

// Something that cameras see.
class Renderer : public Component {
 public:
  const std::vector<Ref<Material>>& SharedMaterials() const { return m_shared; }  // as assigned

  // This renderer's own materials. At first access assets are replaced by copies, which end with the renderer.
  // Materials that code made are taken as they are.
  const std::vector<Ref<Material>>& Materials();
  Ref<Material> FirstMaterial();  // of Materials(); none when empty
  void SetMaterials(std::vector<Ref<Material>>);
  const std::vector<Ref<Material>>& DrawnMaterials() const {
    return !m_cover.empty() ? m_cover : m_own.empty() ? m_shared : m_own;
  }
  // A material that is drawn in place of all others, which stay as they are. Whoever made it takes it off before
  // destroying it.
  void Cover(Ref<Material> cover) { m_cover.assign(cover ? 1 : 0, cover); }
  Ref<Material> ItsCover() const { return m_cover.empty() ? nullptr : m_cover.front(); }

  ShaderValues block;                        // values here win over those of the materials
  enum class Probes { Off, Blend, Custom };  // Off: the scene's plain colours of sky and ground
  Probes probes = Probes::Blend;
  LightProbe customProbe;
  bool castsShadows = true;

  virtual Bounds WorldBounds() const = 0;
  bool IsVisible() const { return m_isVisible; }  // whether a camera saw it in the last drawn frame

  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  static void Fields(auto&& field) {
    field("materials", &Renderer::m_shared);
    field(Names<&Renderer::probes, &Renderer::castsShadows>);
  }

 protected:
  virtual const Mesh* Geometry(const Camera&, Mat4& toWorld) = 0;  // null: nothing to draw
  virtual void Advance(float) {}                                   // once a frame, before any camera

 private:
  friend class DrawList;
  friend class RenderWorld;
  LightProbe ProbeAt(Vec3 place) const;
  const std::array<Vec4, 3>& Ambient();  // for shaders: each channel's x, y, z and constant terms

  std::vector<Ref<Material>> m_shared, m_own, m_copies, m_cover;
  bool m_isVisible = false;
  bool m_isSeen = false;         // whether a camera of the frame being drawn sees it
  std::uint32_t m_hiddenIn = 0;  // number of the last culling in which its LodGroup or a wall hid it
  Vec3 m_ambientAt{0};
  Ref<ProbeSet> m_ambientFrom;
  std::array<Vec4, 3> m_ambient{};
};

// A component beside a renderer. It is told when cameras begin to see the renderer, and when none does any more.
struct VisibilityListener {
  virtual ~VisibilityListener() = default;
  virtual void BecameVisible() {}
  virtual void BecameInvisible() {}
};

class MeshRenderer : public Renderer {
 public:
  Ref<Mesh> mesh;
  Bounds WorldBounds() const override;

  static void Fields(auto&& field) {
    Renderer::Fields(field);
    field(Names<&MeshRenderer::mesh>);
  }

 protected:
  const Mesh* Geometry(const Camera&, Mat4&) override;

 private:
  mutable Bounds m_bounds, m_boundsOfMesh;
  mutable std::uint32_t m_boundsVersion = ~0u;
};

// A renderer whose mesh hangs on bones. What hangs on a missing bone stays with the renderer's object.
class SkinnedMeshRenderer : public MeshRenderer {
 public:
  // One object for each bone of the mesh. Empty: they are found by the bones' names, below the nearest parent that has
  // any of them.
  std::vector<Ref<SceneObject>> bones;
  Bounds WorldBounds() const override;

  static void Fields(auto&& field) {
    MeshRenderer::Fields(field);
    field(Names<&SkinnedMeshRenderer::bones>);
  }

 protected:
  const Mesh* Geometry(const Camera&, Mat4&) override;

 private:
  void FindBones() const;
  std::vector<Mat4> BonePoses() const;

  mutable std::vector<Ref<SceneObject>> m_found;
  mutable std::vector<Bounds> m_boneBounds;  // of what hangs on each bone, in the mesh at rest
  mutable std::uint32_t m_boundsOf = 0;      // id of the mesh for which m_boneBounds holds
  mutable Mesh m_posed;
  std::uint64_t m_posedIn = ~0ull;
};

struct Lod {
  float height = 0;  // the level is for objects whose diagonal is at least this share of the picture's height
  std::vector<Ref<Renderer>> renderers;
};

// Shows one of its levels: the finest one where the object is large in the picture, nothing where it is smaller than
// the last level allows.
struct LodGroup : Component {
  std::vector<Lod> levels;

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&& field) { field(Names<&LodGroup::levels>); }
};

// While one of these walls hides one of these renderers wholly, neither the renderer nor its shadow is drawn.
struct Occlusion : Component {
  std::vector<Bounds> walls;  // in the world
  std::vector<Ref<Renderer>> renderers;

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&& field) { field(Names<&Occlusion::walls, &Occlusion::renderers>); }
};

}  // namespace engine
