#include "engine/samples/EffectsPipeline.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Camera.h"
#include "engine/render/drawing/PlainPipeline.h"

namespace engine::samples {

namespace {

constexpr int TilesAcross = 32, LastOpaque = 2500, BloomLevels = 4;
constexpr float TileSize = 2, Volume = TilesAcross * TileSize;
constexpr Format FrameFormat = Format::RGB10A2;

class Pipeline : public RenderPipeline {
 public:
  explicit Pipeline(const EffectsPipeline& asset)
      : m_asset(asset), m_tiles(Texture::Create({.width = TilesAcross, .height = TilesAcross, .smooth = false})),
        m_list(Texture::Create({.width = 256, .height = 2, .format = Format::RGBA16F, .smooth = false})),
        m_composite(Material::Create("composite")), m_bloom(Material::Create("bloom")) {}

  void Render(RenderContext& context, std::vector<Ref<Camera>>& cameras) override {
    const Effects& effects = m_asset.effects;
    Shaders::SetKeyword("_PRE_TONEMAPPED", !effects.postProcessing);
    Shaders::SetKeyword("_FRAMEBUFFER_ARGB2101010", true);
    Shaders::SetKeyword("_VIGNETTING", true);
    m_composite->Set("_Vignetting", effects.vignetting);
    Shaders::SetKeyword("_BLOOM", effects.bloom);
    Shaders::Globals().Set("_Quality_DynamicLighting", effects.lamps ? 1 : 0);
    Shaders::Globals().Set("_Quality_DirectionalShadows", effects.shadows ? 1 : 0);
    for (const Ref<Camera>& camera : cameras) {
      const CameraScope scope(context, *camera);
      DrawCamera(context, *camera);
    }
  }

 private:
  void DrawCamera(RenderContext& context, const Camera& camera) {
    const Effects& effects = m_asset.effects;
    const Culled culled = context.Cull(*context.Culling(camera));
    const auto isSun = [](const VisibleLight& light) { return light.type == Light::Type::Directional; };
    const int sun = int(std::ranges::count_if(culled.lights, isSun)) - 1;
    if (effects.lamps) PlaceLamps(culled);
    Lap("culling, lamps");
    if (effects.shadows) PlainPipeline::DrawShadows(context, culled, sun);
    Lap("shadow map");

    const Vec2 size = camera.Size();
    CommandBuffer commands("Camera");
    commands.SetGlobal("_MainLightPosition", -Normalized(Vec3(culled.lights[sun].toWorld[2])));
    commands.SetGlobal("_MainLightColor", culled.lights[sun].color);
    commands.SetGlobal("_ScreenAspectRatio", Vec4(size.x / size.y, size.y / size.x, 1, 1));
    commands.Borrow("_FrameBuffer", {.width = int(size.x),
                                     .height = int(size.y),
                                     .format = FrameFormat,
                                     .depthBits = 32,
                                     .samples = effects.samples});
    commands.SetTarget("_FrameBuffer");
    commands.ClearTarget(true, true);
    context.Execute(commands);
    context.SetCamera(camera);
    const std::vector<std::string_view> forward{"CinderForward", "SRPDefaultUnlit"};
    context.DrawRenderers(culled, {.passes = forward, .lastQueue = LastOpaque});
    Lap("opaque");
    context.DrawRenderers(culled, {.passes = {"Outline"}, .lastQueue = LastOpaque});
    context.DrawRenderers(culled, {.passes = {"Always"}});
    Lap("outlines");
    context.DrawRenderers(culled, {.passes = forward, .backToFront = true, .firstQueue = LastOpaque + 1});
    Lap("transparent");
    Finish(context, size);
  }

  void Finish(RenderContext& context, Vec2 size) {
    CommandBuffer commands("Finish");
    if (m_asset.effects.bloom) Bloom(commands, int(size.x) / 4, int(size.y) / 4);
    context.Execute(commands);
    Lap("bloom");
    commands.Clear();
    commands.SetGlobal("_Blit", ShaderName("_FrameBuffer"));
    if (m_asset.effects.postProcessing) {
      commands.Copy({}, {}, m_composite);
    } else {
      commands.Copy("_FrameBuffer", {});
    }
    context.Execute(commands);
    Lap("composite");
  }

  void Bloom(CommandBuffer& commands, int width, int height) {
    const auto step = [&](const std::string& into, int level, int pass) {
      const ShaderName name(into);
      commands.Borrow(
          name, {.width = std::max(width >> level, 1), .height = std::max(height >> level, 1), .format = FrameFormat});
      commands.Copy({}, name, m_bloom, pass);
    };
    const auto down = [](int level) { return level ? "_BloomDown" + std::to_string(level) : "_BrightPassBuffer"; };
    commands.SetGlobal("_Spread", 0.5);
    commands.SetGlobal("_BrightThreshold", 0.2);
    commands.SetGlobal("_FrameBuffer", ShaderName("_FrameBuffer"));
    step(down(0), 0, 0);
    for (int level = 1; level <= BloomLevels; ++level) {
      commands.SetGlobal("_BloomTex", ShaderName(down(level - 1)));
      step(down(level), level, 1);
    }
    commands.SetGlobal("_Spread", 1);
    std::string last = down(BloomLevels);
    for (int level = BloomLevels - 1; level >= 0; --level) {
      commands.SetGlobal("_BloomUp", ShaderName(down(level)));
      commands.SetGlobal("_BloomTex", ShaderName(last));
      last = level ? "_BloomUp" + std::to_string(level) : "_Bloom";
      step(last, level, 2);
    }
    commands.SetGlobal("_Bloom", ShaderName("_Bloom"));
  }

  // Each tile of the ground names the first four lamps that reach it.
  void PlaceLamps(const Culled& culled) {
    std::vector<Color> list(512, Color{0, 0, 0, 0});
    std::vector<std::uint8_t> tiles(TilesAcross * TilesAcross * 4, 255);
    int count = 0;
    for (const VisibleLight& light : culled.lights) {
      if (light.type != Light::Type::Point) continue;
      const Vec3 at = Vec3(light.toWorld[3]);
      list[count] = {at.x, at.y, at.z, 1 / light.range};
      list[256 + count] = light.color;
      MarkTiles({at.x, at.z}, light.range, count++, tiles);
    }
    m_list->Write(list);
    m_tiles->Write(tiles);
    Shaders::Globals().Set("_LightIndexTexture", m_list);
    Shaders::Globals().Set("_LightTilesTexture", m_tiles);
    Shaders::Globals().Set("_LightTilesTextureSO", Vec4(1 / Volume, 1 / Volume, 0.5f, 0.5f));
  }

  static void MarkTiles(Vec2 at, float range, int lamp, std::vector<std::uint8_t>& tiles) {
    for (int i = 0; i < TilesAcross * TilesAcross; ++i) {
      const Vec2 low = Vec2(i % TilesAcross, i / TilesAcross) * TileSize - Volume / 2;
      if (glm::distance(at, glm::clamp(at, low, low + TileSize)) >= range) continue;
      for (int channel = 0; channel < 4; ++channel) {
        std::uint8_t& slot = tiles[4 * i + channel];
        if (slot != 255) continue;
        slot = std::uint8_t(lamp);
        break;
      }
    }
  }

  void Lap(const char* step) const {
    if (m_asset.Lap) m_asset.Lap(step);
  }

  const EffectsPipeline& m_asset;
  Ref<Texture> m_tiles, m_list;
  Ref<Material> m_composite, m_bloom;
};

}  // namespace

std::unique_ptr<RenderPipeline> EffectsPipeline::CreatePipeline() { return std::make_unique<Pipeline>(*this); }

}  // namespace engine::samples
