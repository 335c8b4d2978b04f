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

// Which texture a command uses: a Ref to it, or the name under which a temporary one was borrowed. Empty: as a target
// the screen, as a source no texture.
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
  explicit CommandBuffer(std::string name) : m_name(std::move(name)) {}  // the name for error lines and GPU debuggers

  // Lends a temporary texture under this name. It ends when it is returned, when the name is borrowed again, or when
  // the pipeline's Render returns. Global shader values that hold it are removed then.
  void Borrow(ShaderName, const TextureSettings&);
  void Return(ShaderName);

  void SetTarget(AnyTexture, std::optional<AnyTexture> second = {});  // with a second target there is no depth
  void ClearTarget(bool depth, bool color, Color = {0, 0, 0, 0});
  void SetView(const Mat4& view, const Mat4& projection);
  void Draw(Ref<Mesh>, const Mat4& toWorld, Ref<Material>, int pass = -1);  // -1: every pass
  // Fills `to`, which stays the target. The material finds `from` as "_MainTex"; without a material the picture is
  // copied as it is.
  void Copy(AnyTexture from, AnyTexture to, Ref<Material> = {}, int pass = 0);
  void SetGlobal(ShaderName, ShaderValue);
  void SetGlobal(ShaderName, ShaderName temporary);
  void SetKeyword(std::string_view, bool on);

  void Execute();
  void Clear();  // forgets the commands, which Execute() keeps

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
  // Directional lights come first, the main one last among them; then point lights, the nearest to the camera first.
  std::vector<VisibleLight> lights;
  std::vector<Renderer*> renderers;  // valid until the next frame

  std::optional<Bounds> ShadowCasters(int light) const;          // around all casters near the camera; none: no caster
  ViewMatrices ShadowView(int light, int mapSize = 1024) const;  // a sheared view, for shadow maps only

  CullingSettings settings;
};

struct DrawSettings {
  std::vector<std::string_view> passes;  // each object is drawn with all of these that its shader has, in this order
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

// Must live while anything is drawn for the camera. The constructor calls BeforeCamera of the camera's listeners and
// raises CameraBegins, the destructor calls AfterCamera.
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
  static Event<RenderContext&, Camera&>& CameraBegins();  // listeners draw what the camera needs, like reflections

  // Draws the mesh in this frame only, by every camera.
  static void Draw(Ref<Mesh>, const Mat4& toWorld, Ref<Material>, int layer = 0);

  static const std::vector<std::string>& QualityLevels();
  static int QualityLevel();
  static void SetQualityLevel(int);
  static float& LodBias();  // above 1: finer levels from farther away
};

// Rates the machine, so that the game can choose a quality level: 0.3 without a graphics card, 1 with one.
struct DeviceRating : Component {
  bool overlay = false;  // true: the window's title shows the frame time
  static bool HasGraphicsCard();
  void Detect();
  float Average() const { return m_rating; }

  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&DeviceRating::overlay>); }

 private:
  float m_rating = 0.3f;
};

}  // namespace engine
