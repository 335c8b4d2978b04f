#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/Event.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

// These types are for code that decides how cameras are drawn.
namespace engine {

class Camera;
struct Mesh;
class Renderer;

// A texture, the temporary texture with this name, or neither: as a target the screen, as a source nothing.
struct AnyTexture {
  std::variant<std::monostate, Ref<Texture>, ShaderName> what;
  AnyTexture() = default;
  AnyTexture(Ref<Texture> texture) : what(texture) {}
  AnyTexture(Texture& texture) : what(Ref<Texture>(texture)) {}
  AnyTexture(ShaderName temporary) : what(temporary) {}
  AnyTexture(const char* temporary) : what(ShaderName(temporary)) {}
};

// A list of commands, which are carried out when it is executed.
class CommandBuffer {
 public:
  explicit CommandBuffer(std::string name) : m_name(std::move(name)) {}  // stands in error lines and in GPU debuggers

  // Lends a temporary texture under this name. It ends when it is returned, when the name is borrowed again, or when
  // the pipeline's Render returns. Global values that hold it are none from then on.
  void Borrow(ShaderName, const TextureSettings&);
  void Return(ShaderName);

  void SetTarget(AnyTexture, std::optional<AnyTexture> second = {});  // two at once: without depth
  void ClearTarget(bool depth, bool color, Color = {0, 0, 0, 0});
  void SetView(const Mat4& view, const Mat4& projection);
  void Draw(Ref<Mesh>, const Mat4& toWorld, Ref<Material>, int pass = -1);  // -1: every pass
  // Fills `to`, which stays the target. The material finds `from` as "_MainTex"; without one the picture is copied as
  // it is.
  void Copy(AnyTexture from, AnyTexture to, Ref<Material> = {}, int pass = 0);
  void SetGlobal(ShaderName, ShaderValue);
  void SetGlobal(ShaderName, ShaderName temporary);
  void SetKeyword(std::string_view, bool on);

  void Execute();
  void Clear();  // executing doesn't clear

 private:
  std::string m_name;
  std::vector<std::function<void()>> m_commands;
};

struct CullingSettings {
  Mat4 view, projection;
  LayerMask layers;
  float shadowDistance = 15;
};

struct VisibleLight {
  Ref<Light> light;
  Light::Type type;
  Color color;  // linear, intensity included
  float range;
  Mat4 toWorld;
  bool shadows, baked;
};

struct ViewMatrices {
  Mat4 view, projection;
};

struct Culled {
  // Directional lights come first, the main one last among them; then lamps by distance from the camera.
  std::vector<VisibleLight> lights;
  std::vector<Renderer*> renderers;  // until the next frame

  std::optional<Bounds> ShadowCasters(int light) const;          // none: nothing near the camera casts a shadow
  ViewMatrices ShadowView(int light, int mapSize = 1024) const;  // slanted: good for a shadow map, not for a camera

  CullingSettings settings;
};

struct DrawSettings {
  std::vector<std::string_view> passes;  // each object is drawn with those that it has, in this order
  bool backToFront = false;
  int firstQueue = 0, lastQueue = 5000;
  LayerMask layers{~0u};
};

class RenderContext {
 public:
  std::optional<CullingSettings> Culling(const Camera&) const;  // none: can't be drawn (no size, no inverse)
  Culled Cull(const CullingSettings&);
  void SetCamera(const Camera&);  // its matrices and position
  void DrawRenderers(const Culled&, const DrawSettings&);
  void DrawShadows(const Culled&, int light);  // pass "ShadowCaster"
  void Execute(CommandBuffer& buffer) { buffer.Execute(); }

 private:
  friend struct CameraScope;
  const Camera* m_camera = nullptr;
};

// Make one before anything else is drawn for a camera. It calls the camera's listeners then, and again as it ends.
struct CameraScope {
  CameraScope(RenderContext&, Camera&);
  ~CameraScope();
  CameraScope(const CameraScope&) = delete;

 private:
  Ref<Camera> m_camera;
};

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
  static void SetPipeline(Ref<RenderPipelineAsset>);      // none: a plain one (a sun, outlines, no effects)
  static Event<RenderContext&, Camera&>& CameraBegins();  // listeners may draw other cameras here

  // Draws the mesh in this frame only, by every camera.
  static void Draw(Ref<Mesh>, const Mat4& toWorld, Ref<Material>, int layer = 0);

  static const std::vector<std::string>& QualityLevels();
  static int QualityLevel();
  static void SetQualityLevel(int);
  static float& LodBias();  // above 1: finer levels from farther away
};

// Rates the machine, so that somebody can choose a quality level: 0.3 without a graphics card, 1 with one.
struct DeviceRating : Component {
  bool overlay = false;  // frame time in the window's title
  static bool HasGraphicsCard();
  void Detect();
  float Average() const { return m_rating; }

  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&DeviceRating::overlay>); }

 private:
  float m_rating = 0.3f;
};

}  // namespace engine
