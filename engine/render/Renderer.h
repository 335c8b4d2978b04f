#pragma once
#include <vector>

#include "engine/core/Scene.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace engine {

class Camera;

class Renderer : public Component {  // whatever cameras see
 public:
  enum class Probes { Off, Blend, Custom };
  const std::vector<Ref<Material>>& SharedMaterials() const;  // as assigned
  const std::vector<Ref<Material>>& Materials();              // this renderer's own (rule 8)
  Ref<Material> FirstMaterial();                              // of Materials(); none when empty
  void SetMaterials(std::vector<Ref<Material>>);
  ShaderValues block;  // wins over its materials
  Probes probes = Probes::Blend;
  LightProbe customProbe;
  bool castsShadows = true;
  virtual Bounds WorldBounds() const = 0;
  bool IsVisible() const;  // to any camera, when last drawn
 protected:
  virtual const Mesh* Geometry(const Camera&, Mat4& toWorld) = 0;  // null: nothing to draw
};
struct VisibilityListener {
  virtual void BecameVisible() {}
  virtual void BecameInvisible() {}
};  // on the renderer's object
class MeshRenderer : public Renderer {
 public:
  Ref<Mesh> mesh;
  Bounds WorldBounds() const override;

 protected:
  const Mesh* Geometry(const Camera&, Mat4&) override;
};
class SkinnedMeshRenderer : public MeshRenderer {
 public:
  std::vector<Ref<SceneObject>> bones;  // one for each of the mesh's; empty: found by name (rule 12)
  Bounds WorldBounds() const override;

 protected:
  const Mesh* Geometry(const Camera&, Mat4&) override;
};
struct Lod {
  float height = 0;
  std::vector<Ref<Renderer>> renderers;
};  // from this share of the picture's height on
struct LodGroup : Component {
  std::vector<Lod> levels;
};

}  // namespace engine
