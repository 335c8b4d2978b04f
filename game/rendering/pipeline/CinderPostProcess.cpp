/*
 * Computes the exposure and records the chains of passes for bloom and for the blurred background.
 * Results are handed on as global shader values: a number for the exposure, temporary textures for
 * the other two. The chains work at the low resolution they are given and return their
 * intermediate textures, but keep the final one borrowed so that it can still be read. Exposure
 * carries its average luminance from call to call, so it depends on earlier frames.
 */
#include "game/rendering/pipeline/CinderPostProcess.h"

#include <algorithm>
#include <array>
#include <glm/gtc/constants.hpp>

#include "engine/core/Engine.h"
#include "engine/render/Light.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "game/rendering/pipeline/CinderPipelineCommon.h"

namespace game {

using namespace CinderPipelineCommon;

namespace {

constexpr int BloomLevels = 4;

float GreyScale(const Color& c) { return 0.299f * c.r + 0.587f * c.g + 0.114f * c.b; }

// Draws a material's pass into a new temporary texture of this name.
void Fill(CommandBuffer& commands, ShaderName into, const TextureSettings& settings, Ref<Material> material, int pass) {
  commands.Borrow(into, settings);
  commands.Copy({}, into, material, pass);
}

}  // namespace

void CinderPostProcess::Exposure(const SceneObject& camera, bool autoExposure) {
  const Ref<SceneLight> light = SceneLight::Current();
  if (!autoExposure || !light || !light->baked) return Shaders::Globals().Set(Uniform::Exposure, 1);
  const PostProcessValues values = ppSettings ? *ppSettings : PostProcessValues{};
  const float measured = GreyScale(light->At(camera.Position()).Towards(camera.Forward())) * glm::pi<float>();
  // With the two limits swapped, exposureMax wins. The last bound keeps the target above 0, as the
  // average that approaches it is a divisor below.
  const float luminance = std::max(std::min(std::max(measured, values.exposureMin), values.exposureMax), 0.001f);
  // The speeds are named after the exposure, not the luminance: a darker view lowers the average
  // and so raises grayLevel / m_avgLum. If the average is 1, the target 0.5 and the rate times the
  // frame time 0.1, the average becomes 0.95.
  const float rate = luminance < m_avgLum ? values.adaptationSpeedRaise : values.adaptationSpeedFall;
  m_avgLum = Lerp(m_avgLum, luminance, rate * Clock::FrameTime());
  Shaders::Globals().Set(Uniform::Exposure, values.grayLevel / m_avgLum);
}

void CinderPostProcess::BloomChain(RenderContext& context, Resolution lowRes, const CinderPipelineAsset& asset,
                                   bool brightPass, engine::Format format) {
  static const std::array<ShaderName, BloomLevels + 1> downs{
      RT::BrightPassBuffer, "_BloomChainDown1", "_BloomChainDown2", "_BloomChainDown3", "_BloomChainDown4"};
  static const std::array<ShaderName, BloomLevels> ups{RT::Bloom, "_BloomChainUp1", "_BloomChainUp2", "_BloomChainUp3"};
  static const ShaderName smaller = "_BloomTex", sameSize = "_BloomUp";
  // Each level halves the size: 400 by 225 becomes 200 by 112, and 25 by 14 at level 4. Small
  // pictures would reach 0, so 1 is the least.
  const auto at = [&](int level) -> TextureSettings {
    return {
        .width = std::max(lowRes.width >> level, 1), .height = std::max(lowRes.height >> level, 1), .format = format};
  };

  CommandBuffer commands("Bloom");
  commands.SetGlobal(Uniform::Spread, asset.downSpread);
  // Without this pass, the bright-pass texture must already exist under its name, because level 1
  // reads it.
  if (brightPass) {
    commands.SetGlobal(Uniform::BrightThreshold, BrightThreshold(format));
    commands.SetGlobal(RT::FrameBuffer, RT::FrameBuffer);
    Fill(commands, downs[0], at(0), asset.bloomMaterial, 0);
  }
  for (int level = 1; level <= BloomLevels; ++level) {
    commands.SetGlobal(smaller, downs[level - 1]);
    Fill(commands, downs[level], at(level), asset.bloomMaterial, 1);
  }
  // Commands run in the order they are recorded, so the passes above still use downSpread.
  commands.SetGlobal(Uniform::Spread, asset.upSpread);
  // Works back up from the smallest: level 3 joins downs[3] with downs[4], level 2 joins downs[2]
  // with ups[3], and so on until level 0 fills the bloom texture.
  for (int level = BloomLevels - 1; level >= 0; --level) {
    commands.SetGlobal(sameSize, downs[level]);
    commands.SetGlobal(smaller, level == BloomLevels - 1 ? downs[BloomLevels] : ups[level + 1]);
    Fill(commands, ups[level], at(level), asset.bloomMaterial, 2);
  }
  for (int level = 1; level <= BloomLevels; ++level) commands.Return(downs[level]);
  // Starts at 1 because ups[0] is the result.
  for (int level = 1; level < BloomLevels; ++level) commands.Return(ups[level]);
  commands.SetGlobal(RT::Bloom, RT::Bloom);
  context.Execute(commands);
}

// Two blurs at right angles, and the same turned by 45 degrees: together they make eight-sided spots of light.
void CinderPostProcess::DOFChain(RenderContext& context, Resolution lowRes, CinderPipelineAsset& asset) {
  static const ShaderName direction = "_BlurDirection";
  struct Blur {
    ShaderName into, from;
    Vec3 towards;
  };
  constexpr float Diagonal = 0.70710677f;
  // The second blur of each pair reads what the first wrote, so the order matters, and entries 1
  // and 3 hold the finished pairs. The diagonal directions have length 1 like the straight ones,
  // which keeps the spread equal.
  static const Blur blurs[] = {{"_DofHPass1", RT::LowResFrameBuffer, {1, 0, 0}},
                               {"_DofHPass2", "_DofHPass1", {0, 1, 0}},
                               {"_DofVPass1", RT::LowResFrameBuffer, {Diagonal, Diagonal, 0}},
                               {"_DofVPass2", "_DofVPass1", {-Diagonal, Diagonal, 0}}};
  const TextureSettings settings{.width = lowRes.width, .height = lowRes.height, .format = Format::RGBA16F};

  CommandBuffer commands("DOF");
  commands.SetGlobal(Uniform::Spread, asset.DOFSpread);
  for (const Blur& blur : blurs) {
    commands.SetGlobal(direction, blur.towards);
    commands.Borrow(blur.into, settings);
    commands.Copy(blur.from, blur.into, asset.DOFMaterial, 0);
  }
  commands.SetGlobal("_DOF1", blurs[1].into);
  commands.SetGlobal("_DOF2", blurs[3].into);
  Fill(commands, RT::dofFinal, settings, asset.DOFMaterial, 1);
  commands.SetGlobal(RT::dofFinal, RT::dofFinal);
  // Emptying the slot while taking the picture out means that a request is served once.
  if (const Ref<Texture> waiting = std::exchange(asset.dofReturns, nullptr)) {
    commands.Copy(RT::dofFinal, waiting, asset.DOFMaterial, 2);
  }
  // Only now, since the pass that joins the two blurs reads them.
  for (const Blur& blur : blurs) commands.Return(blur.into);
  context.Execute(commands);
}

}  // namespace game
