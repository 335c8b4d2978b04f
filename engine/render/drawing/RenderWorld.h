#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Pipeline.h"
#include "engine/render/Renderer.h"

namespace engine {

struct UiDrawing;
struct DrawItem;
struct MeshMemory;

// The six planes around what a view sees.
struct ViewSides {
  explicit ViewSides(const Mat4& viewProjection);
  bool Sees(const Bounds&) const;
  bool Sees(Vec3 center, float radius) const;
  std::array<Vec4, 6> planes;
};

// Draws where a project names no pipeline: a sun with its shadow, outlines, no effects.
std::unique_ptr<RenderPipeline> MakePlainPipeline();

// All cameras, renderers and lights, and the state of the frame being drawn.
class RenderWorld {
 public:
  static RenderWorld& Current();
  RenderWorld();
  ~RenderWorld();

  // All enabled components of these kinds, in the order in which they were enabled.
  std::vector<Camera*> cameras;
  std::vector<Renderer*> renderers;
  std::vector<Light*> lights;
  std::vector<LodGroup*> lodGroups;
  std::vector<Occlusion*> occlusions;

  // A mesh that Rendering::Draw was given for this frame.
  struct Once {
    Ref<Mesh> mesh;
    Mat4 toWorld;
    Ref<Material> material;
    int layer;
  };
  std::vector<Once> once;

  void Draw(std::vector<Ref<Camera>> cameras);
  bool IsDrawing() const { return m_isDrawing; }
  std::uint64_t Number() const { return m_number; }  // counts the calls of Draw; skinned meshes are posed once in each
  Texture& Screen();                                 // as large as the device's screen

  Material& TransparentMaterial();    // unlit, for effects without a material
  const Material& DefaultMaterial();  // for other renderers without a material

  // Temporary textures by the id of their name.
  std::map<int, Ref<Texture>> temporaries;
  void EndTemporary(int name);

  std::vector<Renderer*> Seen(const CullingSettings&);
  std::vector<Renderer*> Casters(const CullingSettings&, const Light&) const;

  Mat4 viewProjection{1};
  void SetView(const Mat4& view, const Mat4& projection);
  void DrawItems(const std::vector<DrawItem>&, std::span<const std::string_view> passes);
  void DrawPass(const DrawItem&, int pass);

 private:
  void DrawFrame();
  void DrawOverlay();
  void DrawCanvas(const UiDrawing&, const Mat4& toWorld, bool isInWorld);
  void HideLevels(const CullingSettings&);
  void HideBehindWalls(const CullingSettings&);
  void TellVisibility();
  RenderPipeline& Pipeline();
  Material& OwnMaterial(const std::string& shader);

  bool m_isDrawing = false, m_isMirrored = false;
  std::uint64_t m_number = 0;
  std::uint32_t m_culling = 0;
  Ref<Texture> m_screen;
  std::map<std::string, Ref<Material>> m_ownMaterials;  // by shader
  std::unique_ptr<MeshMemory> m_canvas;
  std::unique_ptr<RenderPipeline> m_pipeline;
  Ref<RenderPipelineAsset> m_pipelineFrom;
};

}  // namespace engine
