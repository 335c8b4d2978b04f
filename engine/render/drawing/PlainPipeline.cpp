#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Engine.h"
#include "engine/render/drawing/RenderWorld.h"

namespace engine {

namespace {

constexpr int LastOpaque = 2500;

// The main sun stands last among the directional lights.
int FindSun(const Culled& culled) {
  int sun = -1;
  for (int i = 0; i < int(culled.lights.size()); ++i) {
    if (culled.lights[i].type == Light::Type::Directional) sun = i;
  }
  return sun;
}

// Draws the light's shadow map into "_ShadowBuffer", where shaders look for it.
void DrawShadows(RenderContext& context, const Culled& culled, int light) {
  const ViewMatrices view = culled.ShadowView(light);
  const Mat4 toTexture = glm::scale(glm::translate(Mat4(1), Vec3(0.5f)), Vec3(0.5f));
  CommandBuffer commands("Shadows");
  commands.Borrow("_ShadowBuffer", {.width = 1024, .height = 1024, .format = Format::Shadow, .depthBits = 16});
  commands.SetTarget("_ShadowBuffer");
  commands.ClearTarget(true, false);
  commands.SetView(view.view, view.projection);
  commands.SetGlobal("_ShadowMatrix", toTexture * view.projection * view.view);
  context.Execute(commands);
  context.DrawShadows(culled, light);
  commands.Clear();
  commands.SetGlobal("_ShadowBuffer", ShaderName("_ShadowBuffer"));
  context.Execute(commands);
}

void DrawCamera(RenderContext& context, const Camera& camera) {
  const std::optional<CullingSettings> settings = context.Culling(camera);
  if (!settings) return;
  const Culled culled = context.Cull(*settings);
  const int sun = FindSun(culled);
  CommandBuffer commands("Camera");
  if (sun >= 0) {
    const VisibleLight& light = culled.lights[sun];
    commands.SetGlobal("_MainLightPosition", -Normalized(Vec3(light.toWorld[2])));
    commands.SetGlobal("_MainLightColor", light.color);
  }
  const Vec2 size = camera.Size();
  const float wide = size.x / size.y;
  commands.SetGlobal("_ScreenAspectRatio", Vec4(wide, 1 / wide, std::max(wide, 1 / wide), std::min(wide, 1 / wide)));
  context.Execute(commands);
  const bool hasShadows = sun >= 0 && culled.lights[sun].shadows && culled.ShadowCasters(sun);
  Shaders::Globals().Set("_Quality_DirectionalShadows", hasShadows ? 1 : 0);
  if (hasShadows) DrawShadows(context, culled, sun);

  commands.Clear();
  commands.SetTarget(camera.target ? AnyTexture(camera.target) : AnyTexture());
  commands.ClearTarget(true, true);
  context.Execute(commands);
  context.SetCamera(camera);
  context.DrawRenderers(culled, {.passes = {"CinderForward", "SRPDefaultUnlit"}, .lastQueue = LastOpaque});
  context.DrawRenderers(culled, {.passes = {"Outline"}, .lastQueue = LastOpaque});
  context.DrawRenderers(culled, {.passes = {"Always"}});
  context.DrawRenderers(
      culled, {.passes = {"CinderForward", "SRPDefaultUnlit"}, .backToFront = true, .firstQueue = LastOpaque + 1});
}

struct Plain : RenderPipeline {
  void Render(RenderContext& context, std::vector<Ref<Camera>>& cameras) override {
    const float now = float(std::fmod(Clock::Now(), 300));
    Shaders::Globals().Set("_CinderTime", Vec4(now / 20, now, now * 2, now * 4));
    Shaders::SetKeyword("_PRE_TONEMAPPED", true);
    std::ranges::stable_sort(cameras, {}, [](const Ref<Camera>& camera) { return camera->depth; });
    for (const Ref<Camera>& camera : cameras) {
      if (!camera) continue;
      const CameraScope scope(context, *camera);
      DrawCamera(context, *camera);
    }
  }
};

}  // namespace

std::unique_ptr<RenderPipeline> MakePlainPipeline() { return std::make_unique<Plain>(); }

}  // namespace engine
