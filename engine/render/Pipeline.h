#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace engine {

class Camera;
class Mesh;
class Renderer;
// For whoever decides how cameras are drawn
struct AnyTexture {  // a texture, the temporary of this name, or neither: the screen, or no source
  std::variant<std::monostate, Ref<Texture>, ShaderName> what;
  AnyTexture() = default;
  AnyTexture(Ref<Texture>);
  AnyTexture(Texture&);
  AnyTexture(ShaderName);
  AnyTexture(const char*);
};
class CommandBuffer {  // a list of commands; they happen when it is executed
 public:
  explicit CommandBuffer(std::string name);  // the name stands in error lines and in GPU debuggers
  void Borrow(ShaderName, const TextureSettings&);
  void Return(ShaderName);                                            // temporaries (rule 4)
  void SetTarget(AnyTexture, std::optional<AnyTexture> second = {});  // with the first one's depth
  void ClearTarget(bool depth, bool color, Color = {0, 0, 0, 0});
  void SetView(const Mat4& view, const Mat4& projection);
  void Draw(Ref<Mesh>, const Mat4& toWorld, Ref<Material>, int pass = -1);  // -1: every pass
  void Copy(AnyTexture from, AnyTexture to, Ref<Material> = {},
            int pass = 0);  // "blit": fills `to`; `from` is "_MainTex"
  void SetGlobal(ShaderName, ShaderValue);
  void SetGlobal(ShaderName, ShaderName temporary);
  void SetKeyword(std::string_view, bool on);
  void Execute();
  void Clear();  // executing doesn't clear
};
struct CullingSettings {
  Mat4 view, projection;
  LayerMask layers;
  float shadowDistance = 15;
};
struct VisibleLight {
  Ref<Light> light;
  Light::Type type;
  Color color;
  float range;
  Mat4 toWorld;
  bool shadows, baked;
};  // color: linear × intensity
struct ViewMatrices {
  Mat4 view, projection;
};
struct Culled {
  std::vector<VisibleLight> lights;
  std::vector<Renderer*> renderers;  // until the next frame
  std::optional<Bounds> ShadowCasters(int light) const;
  ViewMatrices ShadowView(int light) const;
};
struct DrawSettings {
  std::vector<std::string_view> passes;  // of each object those it has, in this order
  bool backToFront = false;
  int firstQueue = 0, lastQueue = 5000;
  LayerMask layers{~0u};
};
class RenderContext {
 public:
  std::optional<CullingSettings> Culling(const Camera&) const;  // none: can't be drawn (no size, no inverse)
  Culled Cull(const CullingSettings&);
  void SetCamera(const Camera&);  // its matrices, position and size
  void DrawRenderers(const Culled&, const DrawSettings&);
  void DrawShadows(const Culled&, int light);  // pass "ShadowCaster"
  void Execute(CommandBuffer&);
};
struct CameraScope {
  CameraScope(RenderContext&, Camera&);
  ~CameraScope();
};  // stands first for each camera: calls its listeners (rule 3)
struct RenderPipeline {
  virtual ~RenderPipeline() = default;
  virtual void Render(RenderContext&, std::vector<Ref<Camera>>& cameras) = 0;
};
struct RenderPipelineAsset : Asset {
  virtual std::unique_ptr<RenderPipeline> CreatePipeline() = 0;
  virtual Ref<Material> DefaultMaterial() const { return {}; }  // for renderers without one
};
struct Rendering {
  static Ref<RenderPipelineAsset> Pipeline();
  static void SetPipeline(Ref<RenderPipelineAsset>);      // none: rule 1
  static Event<RenderContext&, Camera&>& CameraBegins();  // listeners may draw other cameras here
  static void Draw(Ref<Mesh>, const Mat4& toWorld, Ref<Material>, int layer = 0);  // in this frame, by every camera
  static const std::vector<std::string>& QualityLevels();
  static int QualityLevel();
  static void SetQualityLevel(int);
  static float& LodBias();  // above 1: finer levels from farther away
};
struct DeviceRating : Component {
  bool overlay = false;
  void Detect();
  float Average() const;
};  //; overlay: frame time in the title

}  // namespace engine
