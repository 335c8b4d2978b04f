#include <algorithm>
#include <array>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/render/Pipeline.h"
#include "engine/render/Window.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/log/CinderLog.h"
#include "game/rendering/CameraAdditionalData.h"
#include "game/rendering/ISubResolutionRendering.h"
#include "game/rendering/pipeline/CinderPipeline.h"
#include "game/rendering/pipeline/CinderPipelineCommon.h"

namespace game {
namespace {

using CinderPipelineCommon::Uniform;

// The size to draw: 720 rows high or, on screens as square as 4:3, 1200. If that saves no more than a fifth of the
// screen's width, the screen's own size.
Resolution ReducedSize(Resolution screen) {
  const float aspect = static_cast<float>(screen.width) / static_cast<float>(screen.height);
  const int rows = aspect > 1.4f ? 720 : 1200;
  const float width = aspect * static_cast<float>(rows);
  if (1 - width / static_cast<float>(screen.width) <= 0.2f) return screen;
  return {static_cast<int>(width), rows};
}

// The size that the camera's picture has without this effect.
Resolution UsualSize(const Camera& camera) {
  const auto data = camera.Object().Find<CameraAdditionalData>();
  const CinderPipeline* pipeline = CinderPipeline::Current();
  if (pipeline) return pipeline->cinderQuality().ChooseResolution(data && data->subResolution, nullptr);
  return {static_cast<int>(camera.Size().x), static_cast<int>(camera.Size().y)};
}

}  // namespace

// Draws the camera's picture into a texture, and the changed picture onto the screen: bent by a scope, glowing, tinted
// at its edges. While there is nothing to change, the camera draws onto the screen itself.
class SubResolutionRendering final : public BaseGameObject, public ISubResolutionRendering, public CameraListener {
 public:
  float Saturation() const override { return m_saturation; }
  void SetSaturation(float saturation) override { m_saturation = saturation; }
  float Vignetting() const override { return m_vignetting; }
  void SetVignetting(float strength) override { m_vignetting = strength; }
  Color VignettingColor() const override { return m_vignettingColor; }
  void SetVignettingColor(Color color) override { m_vignettingColor = color; }
  void ChangeStateBloom(bool on) override { m_bloom = on; }
  void ChangeStateSubResolution(bool on) override { m_enableResolutionOptimization = on; }

  void SetToDefaultFisheye() override { m_fishEye = m_preset->fishEye; }
  void SetFishEyeSize(float size) override {
    if (size > 0 && size < 1) {
      m_fishEye = size;
    } else {
      CinderLog::LogError("Fish eye not correct");
      SetToDefaultFisheye();
    }
  }

  void SetBloom(float intensity, float riseSeconds, float holdSeconds, float fallSeconds) override {
    m_flash.Stop();
    m_flash = StartRoutine(Flash(intensity, riseSeconds, holdSeconds, fallSeconds));
  }
  void SetBloomDefault() override {
    m_flash.Stop();
    m_bloomIntensity = m_preset->bloomIntensity;
  }

  Ref<Texture> CaptureDOFBackground() const override {
    const Ref<Camera> camera = Object().Find<Camera>();
    const Ref<Texture> picture =
        Texture::Create({.width = 2 * m_lowResBufferWidth, .height = 2 * m_lowResBufferHeight, .depthBits = 32});
    const Ref<Texture> usual = std::exchange(camera->target, picture);
    camera->Render();
    camera->target = usual;

    CommandBuffer commands("Blurred background");
    commands.SetGlobal(Uniform::Spread, m_dofSpread);
    BlurAlong(commands, *picture, "_DOF1", {1, 0, 0}, {0, 1, 0});
    BlurAlong(commands, *picture, "_DOF2", Normalized(Vec3(1, 1, 0)), Normalized(Vec3(1, -1, 0)));
    commands.Copy({}, picture, m_preset->dofMaterial, 1);
    for (const char* blurred : {"_DOF1", "_DOF2"}) commands.Return(blurred);
    commands.Execute();
    return picture;
  }

  void OnCreate() override {
    m_preset = SubResolutionContainer::Instance();
    m_fishEye = m_preset->fishEye;
    m_bloom = m_preset->bloom;
    m_bloomIntensity = m_preset->bloomIntensity;
    m_saturation = m_preset->saturation;
    m_vignetting = m_preset->vignetting;
    m_vignettingColor = m_preset->vignettingColor;
  }

  void BeforeCamera(Camera& camera) override {
    if ((!HasEffect() && m_isPrepared) || camera.target) return;
    m_isPrepared = true;
    const Resolution size = m_enableResolutionOptimization
                                ? ReducedSize({static_cast<int>(camera.Size().x), static_cast<int>(camera.Size().y)})
                                : UsualSize(camera);
    m_picture =
        Texture::Borrow({.width = size.width, .height = size.height, .format = Format::R11G11B10F, .depthBits = 32});
    camera.target = m_picture;
  }

  void AfterCamera(Camera& camera) override {
    if (!m_picture) return;
    camera.target = nullptr;
    Composite();
    Texture::Return(std::exchange(m_picture, nullptr));
  }

  static void Fields(auto&& field) {
    using T = SubResolutionRendering;
    field(Names<&T::m_enableResolutionOptimization, &T::m_dofSpread, &T::m_downscaleSpread, &T::m_upscaleSpread,
                &T::m_lowResBufferWidth, &T::m_lowResBufferHeight>);
  }

 private:
  bool HasBloom() const { return m_bloom && m_bloomIntensity > 0; }
  bool HasEffect() const {
    return HasBloom() || m_fishEye > 0 || m_saturation != 1 || m_vignetting > 0 || m_enableResolutionOptimization;
  }

  Routine Flash(float intensity, float riseSeconds, float holdSeconds, float fallSeconds) {
    const float usual = m_preset->bloomIntensity;
    for (float passed = 0; passed < riseSeconds; passed += Clock::FrameTime()) {
      m_bloomIntensity = Lerp(usual, intensity, passed / riseSeconds);
      co_await nextFrame();
    }
    m_bloomIntensity = intensity;
    co_await seconds(holdSeconds);
    for (float passed = 0; passed < fallSeconds; passed += Clock::FrameTime()) {
      m_bloomIntensity = Lerp(intensity, usual, passed / fallSeconds);
      co_await nextFrame();
    }
    m_bloomIntensity = usual;
  }

  void Composite() {
    static const ShaderName sharpness = "_Sharpness", fishEye = "_FishEye", vignetting = "_Vignetting",
                            vignettingColor = "_VignettingColor", saturation = "_Saturation",
                            bloomIntensity = "_BloomIntensity";
    Material& material = *m_preset->blitMaterial;
    material.Set(Uniform::MainTex, m_picture);
    material.SetKeyword("_SHARPNESS_ON", m_preset->useSharpness && m_enableResolutionOptimization);
    material.SetKeyword("_BLOOM_ON", HasBloom());
    material.SetKeyword("_SATURATION_ON", m_saturation != 1);
    material.Set(sharpness, m_preset->sharpness);
    material.Set(fishEye, m_fishEye * 0.1f);
    material.Set(vignetting, m_vignetting);
    material.Set(vignettingColor, m_vignettingColor);
    material.Set(saturation, m_saturation);
    material.Set(bloomIntensity, m_bloomIntensity * 0.1f);

    CommandBuffer commands("Sub-resolution");
    if (HasBloom()) Blur(commands);
    commands.SetTarget({});
    commands.Draw(m_preset->gridMesh, Mat4(1), m_preset->blitMaterial, 0);
    commands.Execute();
  }

  void BlurAlong(CommandBuffer& commands, Texture& picture, const ShaderName& into, Vec3 first, Vec3 second) const {
    static const ShaderName between = "_DOFBetween", direction = "_BlurDirection";
    const TextureSettings size{.width = picture.Settings().width, .height = picture.Settings().height};
    commands.Borrow(between, size);
    commands.Borrow(into, size);
    commands.SetGlobal(direction, first);
    commands.Copy(picture, between, m_preset->dofMaterial, 0);
    commands.SetGlobal(direction, second);
    commands.Copy(between, into, m_preset->dofMaterial, 0);
    commands.SetGlobal(into, into);
    commands.Return(between);
  }

  // Blurs what is bright: draws it into smaller and smaller pictures, and back up to the second largest.
  void Blur(CommandBuffer& commands) const {
    static const std::array<ShaderName, 4> levels{"_SubBloom0", "_SubBloom1", "_SubBloom2", "_SubBloom3"};
    static const ShaderName bloom = "_Bloom";
    enum Pass { First, Down, Up };
    for (int level = 0; level < std::ssize(levels); ++level) {
      commands.Borrow(levels[level], {.width = std::max(1, m_lowResBufferWidth >> level),
                                      .height = std::max(1, m_lowResBufferHeight >> level),
                                      .format = Format::R11G11B10F});
    }
    commands.SetGlobal(Uniform::Spread, m_downscaleSpread * 2);
    commands.Copy(m_picture, levels[0], m_preset->blurMaterial, First);
    commands.SetGlobal(Uniform::Spread, m_downscaleSpread);
    for (int level = 1; level < std::ssize(levels); ++level)
      commands.Copy(levels[level - 1], levels[level], m_preset->blurMaterial, Down);
    commands.SetGlobal(Uniform::Spread, m_upscaleSpread);
    for (int level = 2; level > 0; --level) commands.Copy(levels[level + 1], levels[level], m_preset->blurMaterial, Up);
    commands.SetGlobal(bloom, levels[1]);
  }

  bool m_enableResolutionOptimization = false;
  float m_dofSpread = 1, m_downscaleSpread = 1, m_upscaleSpread = 0.5f;
  int m_lowResBufferWidth = 360, m_lowResBufferHeight = 180;

  Ref<SubResolutionContainer> m_preset;
  bool m_bloom = true;
  float m_bloomIntensity = 0, m_fishEye = 0, m_saturation = 1, m_vignetting = 0;
  Color m_vignettingColor;
  RoutineHandle m_flash;
  bool m_isPrepared = false;  // the first picture loads the shader, so that later ones don't wait
  Ref<Texture> m_picture;     // null unless the camera is being drawn
};

static const Registered<SubResolutionRendering> registered;

}  // namespace game
