#include "engine/assets/Record.h"
#include "engine/render/Camera.h"
#include "engine/render/Pipeline.h"
#include "engine/render/Renderer.h"
#include "game/rendering/pipeline/CinderPipelineCommon.h"

namespace game {
namespace {

using namespace CinderPipelineCommon;

// Without a graphics card reflections take a third of a frame's time: then only high quality has them.
bool CanMirror() {
  constexpr int Medium = 1, High = 2;
  return Rendering::QualityLevel() >= (DeviceRating::HasGraphicsCard() ? Medium : High);
}

// Mirrors points in the plane of all x with dot(plane, (x, 1)) = 0.
Mat4 ReflectionIn(Vec4 plane) {
  Mat4 mirror(1);
  for (int column = 0; column < 4; ++column)
    for (int row = 0; row < 3; ++row) mirror[column][row] -= 2 * plane[row] * plane[column];
  return mirror;
}

}  // namespace

// Gives a flat surface pictures of what it mirrors and what shines through it. Each camera that sees it draws new ones.
class PlanarReflections final : public Component {
 public:
  enum class Dimension { x128 = 128, x256 = 256, x512 = 512 };

  void OnEnable() override { Rendering::CameraBegins() += {this, &PlanarReflections::ExecutePlanarReflections}; }
  void OnDisable() override {
    Rendering::CameraBegins() -= {this, &PlanarReflections::ExecutePlanarReflections};
    Cleanup();
  }

  static void Fields(auto&& field) {
    using T = PlanarReflections;
    field(Names<&T::m_reflectionPlaneObject>, Optional);
    field(Names<&T::m_reflectionMapSize, &T::m_nearPlaneDistance, &T::m_farPlaneDistance, &T::m_reflectionPlaneOffset,
                &T::m_refractionPlaneOffset, &T::m_reflectLayerMask>);
  }

 private:
  void ExecutePlanarReflections(RenderContext& context, Camera& view) {
    if (!CanMirror()) return Cleanup();
    const Ref<Renderer> surface = Object().Find<Renderer>();
    if (view.kind != Camera::Kind::Game || !surface || !surface->IsVisible()) return;
    const SceneObject& plane = m_reflectionPlaneObject ? *m_reflectionPlaneObject : Object();
    const Vec3 normal = plane.Up(), at = plane.Position() + normal * m_reflectionPlaneOffset;
    const Mat4 mirror = ReflectionIn(Vec4(normal, -glm::dot(normal, at)));

    static const ShaderName reflection = "_PlanarReflectionTexture", refraction = "_PlanarRefractionTexture";
    const Vec3 lower = plane.Position() + normal * m_refractionPlaneOffset;
    Draw(context, view, Mat4(1), lower, -normal, m_refraction);
    Shaders::Globals().Set(refraction, m_refraction);
    Draw(context, view, mirror, at, normal, m_reflection);
    Shaders::Globals().Set(reflection, m_reflection);
  }

  void Cleanup() {
    if (m_camera) m_camera->Object().Destroy();
    for (const Ref<Texture>& texture : {m_reflection, m_refraction})
      if (texture) texture->Destroy();
  }

  // Draws what lies on the side of `place` to which `normal` points.
  void Draw(RenderContext& context, const Camera& view, const Mat4& moved, Vec3 place, Vec3 normal,
            Ref<Texture>& into) {
    const int rows = static_cast<int>(m_reflectionMapSize);
    const TextureSettings settings{.width = 2 * rows, .height = rows, .depthBits = 32, .samples = 4};
    if (into && into->Settings() != settings) into->Destroy();
    if (!into) into = Texture::Create(settings);

    Camera& camera = OwnCamera(view);
    camera.target = into;
    camera.ownView = view.View() * moved;
    camera.Object().SetPosition(Vec3(moved * Vec4(view.Object().Position(), 1)));
    const Mat4& toView = *camera.ownView;
    const Vec3 seenNormal = Normalized(Vec3(toView * Vec4(normal, 0))), seenPlace = Vec3(toView * Vec4(place, 1));
    camera.ownProjection = camera.Oblique(Vec4(seenNormal, -glm::dot(seenNormal, seenPlace)));

    const std::optional<CullingSettings> culling = context.Culling(camera);
    if (!culling) return;
    const Culled culled = context.Cull(*culling);
    Shaders::SetKeyword(Keyword::FRAMEBUFFER_ARGB2101010, false);
    Shaders::SetKeyword(Keyword::PRE_TONEMAPPED, false);
    context.SetCamera(camera);
    CommandBuffer commands("Draw Planar Reflections");
    commands.SetTarget(into);
    commands.ClearTarget(true, true);
    context.Execute(commands);
    constexpr int LastOpaque = 2500;
    context.DrawRenderers(culled, {.passes = {Pass::CinderForward}, .lastQueue = LastOpaque, .layers = camera.layers});
    context.DrawRenderers(
        culled,
        {.passes = {Pass::CinderForward}, .backToFront = true, .firstQueue = LastOpaque + 1, .layers = camera.layers});
  }

  Camera& OwnCamera(const Camera& view) {
    if (!m_camera) {
      SceneObject& object = SceneObject::Create("Planar Reflection Camera");
      object.SetActive(false);
      m_camera = object.Add<Camera>();
    }
    m_camera->CopySettings(view);
    m_camera->kind = Camera::Kind::Reflection;
    m_camera->aspect = view.Size().x / view.Size().y;
    m_camera->nearPlane = m_nearPlaneDistance;
    m_camera->farPlane = m_farPlaneDistance;
    m_camera->layers = m_reflectLayerMask;
    m_camera->ownProjection = {};
    return *m_camera;
  }

  Ref<SceneObject> m_reflectionPlaneObject;  // null: this object
  Dimension m_reflectionMapSize = Dimension::x256;
  float m_nearPlaneDistance = 0.1f, m_farPlaneDistance = 250;
  float m_reflectionPlaneOffset = 0.01f, m_refractionPlaneOffset = -0.01f;
  LayerMask m_reflectLayerMask{~0u};

  Ref<Camera> m_camera;
  Ref<Texture> m_reflection, m_refraction;
};

static const Registered<PlanarReflections> registered;

}  // namespace game
