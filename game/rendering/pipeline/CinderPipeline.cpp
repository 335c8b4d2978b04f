#include "game/rendering/pipeline/CinderPipeline.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/rendering/CameraAdditionalData.h"
#include "game/rendering/DesignerValues.h"
#include "game/rendering/pipeline/CinderPipelineCommon.h"

namespace game {

using namespace CinderPipelineCommon;

namespace {

constexpr int LastOpaque = 2500, LowPowerRows = 480;
constexpr double LongestClock = 300;  // seconds; after that shaders would lose precision
const Vec4 DefaultLightDirection(0.57735f, 0.57735f, 0.57735f, 0);

CinderPipeline* current = nullptr;

void SetTextures(const CinderPipelineResources& from) {
  static const std::pair<ShaderName, Ref<Texture> CinderPipelineResources::*> textures[] = {
      {"_BlueNoise", &CinderPipelineResources::blueNoise}, {"_FalloffLUT", &CinderPipelineResources::falloffLut},
      {"_ggxLUT", &CinderPipelineResources::ggxLut},       {"_ggxWaterLUT", &CinderPipelineResources::ggxWaterLut},
      {"_SkinLUT", &CinderPipelineResources::skinLut},     {"_IridescensLUT", &CinderPipelineResources::iridescensLut}};
  for (const auto& [name, texture] : textures) Shaders::Globals().Set(name, from.*texture);
}

bool IsDirectional(const VisibleLight& light) { return light.type == Light::Type::Directional; }

CameraAdditionalData& DataOf(const Camera& camera) {
  return GameObjectExtensions::EnsureComponent<CameraAdditionalData>(camera.Object());
}

// Whether the values only tint the picture and darken its edges: shaders can do that as they draw.
bool OnlyTint(const PostProcessValues& values) {
  return values.fishEye == 0 && values.vignettingColor == Color{0, 0, 0, 1};
}

}  // namespace

struct CinderPipeline::Frame {
  Camera& camera;
  CameraAdditionalData& data;
  bool isPostProcessed;
  Resolution chosen;
  Resolution size;  // of the frame buffer
  engine::Format format;
  float drawnVignetting = 0;
  Color drawnTint{};

  AnyTexture Target() const { return camera.target ? AnyTexture(camera.target) : AnyTexture(); }

  bool IsScaled() const { return size != Resolution(camera.Size().x, camera.Size().y); }
  // Whether fewer pixels are drawn than the screen has, even if an effect enlarges the picture later.
  bool IsReduced() const {
    const Device& device = Device::Current();
    return data.subResolution && size != Resolution(device.screenWidth, device.screenHeight);
  }

  // Whether the camera can draw right into its target, since nothing happens to the picture afterwards.
  bool IsDrawnInPlace(int samples) const {
    if (isPostProcessed || IsScaled()) return false;
    const TextureSettings target = camera.target ? camera.target->Settings() : TextureSettings{.depthBits = 32};
    return target.depthBits > 0 && target.samples >= samples;
  }
  PostProcessValues Values() const {
    const Ref<CinderPostProcessSettings>& settings = data.cinderPostProcess.ppSettings;
    return settings ? *settings : PostProcessValues{};
  }
};

CinderPipeline::CinderPipeline(CinderPipelineAsset& asset) : m_asset(asset), m_clockStart(Clock::Utc()) {
  if (!asset.combinedPost) asset.combinedPost = Material::Create("composite");
  current = this;
}

CinderPipeline::~CinderPipeline() {
  if (current == this) current = nullptr;
}

CinderPipeline* CinderPipeline::Current() { return current; }

void CinderPipeline::Render(RenderContext& context, std::vector<Ref<Camera>>& cameras) {
  SetFrameConstants();
  m_quality.UpdateQualitySettings(m_asset.quality());
  if (m_quality.dynamicLighting && m_asset.lightingVolume) m_lighting.InitDynamicLighting(*m_asset.lightingVolume);
  std::ranges::stable_sort(cameras, {}, [](const Ref<Camera>& camera) { return camera->depth; });
  for (const Ref<Camera>& camera : cameras) {
    if (!camera) continue;
    const CameraScope scope(context, *camera);
    if (camera) DrawCamera(context, *camera);
  }
}

void CinderPipeline::SetFrameConstants() {
  const double passed = Clock::Utc() - m_clockStart;
  if (passed > LongestClock) m_clockStart = Clock::Utc();
  const float t = float(passed) * Clock::Scale(), dpi = Device::Current().dpi;
  static const ShaderName time = "_CinderTime", sine = "_CinderSinTime", cosine = "_CinderCosTime",
                          screen = "_ScreenDPI", saturation = "_Saturation", offset = "_CustomProjectionMatrixOffset";
  ShaderValues& globals = Shaders::Globals();
  globals.Set(time, Vec4(t / 20, t, 2 * t, 4 * t));
  globals.Set(sine, glm::sin(Vec4(t / 8, t / 4, t / 2, t)));
  globals.Set(cosine, glm::cos(Vec4(t / 8, t / 4, t / 2, t)));
  globals.Set(screen, Vec4(dpi, 1 / dpi, 2.54f * dpi, 2.54f / dpi));
  const Ref<GlobalSaturationContainer> global = GlobalSaturationContainer::Instance();
  constexpr float Vivid = 1.15f;  // how much stronger colours are than in their materials
  globals.Set(saturation, Vivid * (global ? global->saturation : 1));
  if (m_asset.resources) SetTextures(*m_asset.resources);
  if (m_asset.matrixOffset) globals.Set(offset, m_asset.matrixOffset->runtameValue);
  Shaders::SetKeyword(Keyword::SHADOWS_SHADOWMASK, true);
}

void CinderPipeline::DrawCamera(RenderContext& context, Camera& camera) {
  const std::optional<CullingSettings> settings = context.Culling(camera);
  if (!settings) return;
  Culled culled = context.Cull(*settings);
  if (camera.kind == Camera::Kind::Preview) std::erase_if(culled.lights, IsDirectional);  // suns don't light previews
  SetupLights(context, culled);
  if (m_asset.lowPower) m_quality.OverrideLowPower();
  if (m_asset.bestForDevelopers) m_quality.OverrideHQDev();
  const Frame frame = MakeFrame(camera);
  SetCameraConstants(frame);
  context.SetCamera(camera);
  frame.data.cinderPostProcess.Exposure(camera.Object(), frame.data.autoExposure);

  const bool isInPlace = frame.IsDrawnInPlace(m_quality.MSAA);
  CommandBuffer commands("Draw Camera");
  if (!isInPlace) {
    commands.Borrow(RT::FrameBuffer, {.width = frame.size.width,
                                      .height = frame.size.height,
                                      .format = frame.format,
                                      .depthBits = 32,
                                      .samples = std::max(m_quality.MSAA, 1)});
  }
  commands.SetTarget(isInPlace ? frame.Target() : AnyTexture(RT::FrameBuffer));
  commands.ClearTarget(true, true);
  context.Execute(commands);
  DrawScene(context, frame, culled);

  commands.Clear();
  if (frame.isPostProcessed) {
    PostProcess(context, frame);
  } else if (!isInPlace) {
    commands.Copy(RT::FrameBuffer, frame.Target());
  }
  for (const ShaderName name : {RT::FrameBuffer, RT::BrightPassBuffer, RT::Bloom, RT::dofFinal}) commands.Return(name);
  context.Execute(commands);
}

void CinderPipeline::SetupLights(RenderContext& context, const Culled& culled) {
  const bool hasLamps = m_quality.dynamicLighting && m_asset.lightingVolume;
  m_lighting.SetupLighting(culled, hasLamps);
  if (hasLamps) m_lighting.SetupDynamicLighting(*m_asset.lightingVolume);
  if (m_quality.directionalShadows) m_lighting.SetupShadows(context, culled, m_quality.shadowMapSize);
}

// A camera with a target gets a format with a full alpha channel, since its picture may be laid over something. The
// preset's format may have only two bits of alpha.
CinderPipeline::Frame CinderPipeline::MakeFrame(Camera& camera) {
  CameraAdditionalData& data = DataOf(camera);
  const bool isPostProcessed = m_quality.postProcessing && data.postProcessing;
  const Resolution chosen = m_quality.ChooseResolution(data.subResolution, camera.target);
  Resolution size{std::max(chosen.width, 1), std::max(chosen.height, 1)};
  if (m_asset.lowPower) size = {int(float(size.width) / float(size.height) * LowPowerRows), LowPowerRows};
  const engine::Format transparent = isPostProcessed ? Format::RGBA16F : Format::RGBA8;

  Ref<CinderPostProcessSettings>& settings = data.cinderPostProcess.ppSettings;
  if (data.postProcessSettings) {
    settings = data.postProcessSettings;
  } else if (m_asset.postProcessSettings) {
    settings = m_asset.postProcessSettings;
  }
  Frame frame{camera, data, isPostProcessed, chosen, size, camera.target ? transparent : m_quality.frameBufferFormat};
  if (isPostProcessed && IsFinishedAsDrawn(frame)) {
    frame.isPostProcessed = false;
    frame.drawnVignetting = frame.Values().vignetting;
    frame.drawnTint = frame.Values().cameraTintColor;
  }
  return frame;
}

// Whether shaders can apply all effects as they draw. That saves a pass over the whole picture, which costs as much as
// a fight's smoke.
bool CinderPipeline::IsFinishedAsDrawn(const Frame& frame) const {
  const bool needsPicture = m_quality.bloom || m_asset.DOF || m_asset.dofReturns || frame.data.lowResBuffer ||
                            (frame.IsScaled() && m_quality.sharpening) || m_quality.MSAA > 1 || frame.camera.target;
  return !needsPicture && OnlyTint(frame.Values());
}

void CinderPipeline::SetCameraConstants(const Frame& frame) const {
  const bool hasTenBits = frame.format == Format::RGB10A2,
             hasLamps = m_quality.dynamicLighting && m_asset.lightingVolume;
  Shaders::SetKeyword(Keyword::PRE_TONEMAPPED, !frame.isPostProcessed);
  Shaders::SetKeyword(Keyword::FRAMEBUFFER_ARGB2101010, hasTenBits);
  Shaders::SetKeyword(Keyword::QUALITY_HQ, hasLamps || m_quality.directionalShadows || m_quality.uniqueShadows);

  static const ShaderName lamps = "_Quality_DynamicLighting", shadows = "_Quality_DirectionalShadows",
                          dithering = "_DitheringEpsilon_MAD", buffer = "_FrameBufferParams",
                          aspect = "_ScreenAspectRatio", vignetting = "_DrawnVignetting", tint = "_DrawnTint";
  ShaderValues& globals = Shaders::Globals();
  globals.Set(vignetting, frame.drawnVignetting);
  globals.Set(tint, frame.drawnTint);
  globals.Set(lamps, hasLamps ? 1 : 0);
  globals.Set(shadows, m_quality.directionalShadows ? 1 : 0);
  if (hasTenBits) globals.Set(dithering, Vec4(1 / 1024.f, -1 / 2048.f, 0, 0));
  const Vec2 size(frame.size.width, frame.size.height);
  globals.Set(buffer, Vec4(size, 1.f / size));
  const float wide = float(frame.chosen.width) / float(frame.chosen.height);
  globals.Set(aspect, Vec4(wide, 1 / wide, std::max(wide, 1 / wide), std::min(wide, 1 / wide)));
}

void CinderPipeline::DrawScene(RenderContext& context, const Frame& frame, const Culled& culled) {
  DrawOpaque(context, frame.camera, culled);
  const LayerMask layers = frame.camera.layers;
  context.DrawRenderers(culled, {.passes = {Pass::Outline}, .lastQueue = LastOpaque, .layers = layers});
  context.DrawRenderers(culled,
                        {.passes = {Pass::ZPrime}, .backToFront = true, .lastQueue = LastOpaque, .layers = layers});
  context.DrawRenderers(culled, {.passes = {Pass::ForwardBase, Pass::PrepassBase, Pass::Always, Pass::Vertex,
                                            Pass::VertexLMRGBM, Pass::VertexLM},
                                 .layers = layers});
  // Things that fade draw their depth first, or one would see their inside and their other side through them.
  context.DrawRenderers(culled, {.passes = {Pass::FadeDepth, Pass::CinderForward, Pass::SRPDefaultUnlit},
                                 .backToFront = true,
                                 .firstQueue = LastOpaque + 1,
                                 .layers = layers});
}

// Draws solid things once for each directional light, the main one last, and then those that no light reaches.
void CinderPipeline::DrawOpaque(RenderContext& context, const Camera& camera, const Culled& culled) {
  const auto draw = [&](std::uint32_t layers) {
    if (!layers) return;
    context.DrawRenderers(
        culled, {.passes = {Pass::CinderForward, Pass::SRPDefaultUnlit}, .lastQueue = LastOpaque, .layers = {layers}});
  };
  const auto setLight = [](const Vec4& direction, const Color& color) {
    Shaders::Globals().Set(Uniform::MainLightPosition, direction);
    Shaders::Globals().Set(Uniform::MainLightColor, color);
  };
  if (m_lighting.DirectionalLights().empty()) setLight(DefaultLightDirection, {});
  std::uint32_t unlit = camera.layers.bits;
  for (const VisibleLight& light : m_lighting.DirectionalLights()) {
    setLight(Vec4(-Normalized(Vec3(light.toWorld[2])), 0), light.color);
    draw(camera.layers.bits & light.light->layers.bits);
    unlit &= ~light.light->layers.bits;
  }
  draw(unlit);
}

void CinderPipeline::PostProcess(RenderContext& context, const Frame& frame) {
  const Resolution lowRes{std::max(frame.size.width / 4, 1), std::max(frame.size.height / 4, 1)};
  const bool isBlurred = m_asset.DOF || m_asset.dofReturns, hasLowRes = frame.data.lowResBuffer || isBlurred;
  if (hasLowRes) DownscaleFrameBuffer(context, frame, lowRes);
  if (m_quality.bloom) CinderPostProcess::BloomChain(context, lowRes, m_asset, !hasLowRes, frame.format);
  if (isBlurred) CinderPostProcess::DOFChain(context, lowRes, m_asset);
  Composite(context, frame);
}

// Makes a small copy of the picture, which stays readable for cameras that are drawn later.
void CinderPipeline::DownscaleFrameBuffer(RenderContext& context, const Frame& frame, Resolution lowRes) {
  const TextureSettings settings{.width = lowRes.width, .height = lowRes.height, .format = frame.format};
  CommandBuffer commands("Downscale FrameBuffer");
  commands.SetGlobal(Uniform::Spread, m_asset.downSpread);
  commands.SetGlobal(Uniform::BrightThreshold, BrightThreshold(frame.format));
  commands.SetGlobal(Uniform::MainTex, RT::FrameBuffer);
  commands.Borrow(RT::LowResFrameBuffer, settings);
  if (m_quality.bloom && m_asset.resources) {
    commands.Borrow(RT::BrightPassBuffer, settings);
    commands.SetTarget(RT::LowResFrameBuffer, RT::BrightPassBuffer);
    commands.Draw(m_asset.resources->quadMesh, Mat4(1), m_asset.lowRes, 1);
  } else {
    commands.Copy(RT::FrameBuffer, RT::LowResFrameBuffer, m_asset.lowRes, 0);
  }
  commands.SetGlobal(RT::LowResFrameBuffer, RT::LowResFrameBuffer);
  context.Execute(commands);
}

void CinderPipeline::Composite(RenderContext& context, const Frame& frame) {
  const PostProcessValues values = frame.Values();
  static const ShaderName fishEye = "_FishEye", sharpness = "_Sharpness", bloom = "_BloomIntensity",
                          vignetting = "_Vignetting", vignettingColor = "_VignettingColor", tint = "_TintColor";
  Material& material = *m_asset.combinedPost;
  material.Set(fishEye, values.fishEye * 0.01f);
  material.Set(sharpness, 1);
  material.Set(bloom, values.bloomIntensity);
  material.Set(vignetting, values.vignetting * 0.1f);
  material.Set(vignettingColor, values.vignettingColor);
  material.Set(tint, values.cameraTintColor);

  CommandBuffer commands("Blit");
  commands.SetKeyword(Keyword::SCALED, frame.IsScaled());
  commands.SetKeyword(Keyword::SHARPNESS, frame.IsReduced() && m_quality.sharpening);
  commands.SetKeyword(Keyword::BLOOM, m_quality.bloom);
  commands.SetKeyword(Keyword::DOF, m_asset.DOF);
  commands.SetKeyword(Keyword::VIGNETTING, values.vignetting > 0);
  commands.SetGlobal(RT::Blit, RT::FrameBuffer);
  if (values.fishEye == 0 || !m_asset.resources) {
    commands.Copy({}, frame.Target(), m_asset.combinedPost);
  } else {
    commands.SetTarget(frame.Target());
    commands.Draw(m_asset.resources->gridMesh, Mat4(1), m_asset.combinedPost);
  }
  context.Execute(commands);
}

static const Registered<CameraAdditionalData> data;

}  // namespace game
