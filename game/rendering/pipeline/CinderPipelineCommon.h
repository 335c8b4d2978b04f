#pragma once
#include "engine/render/Material.h"
#include "game/foundation/Game.h"

// Names that the pipeline and the shaders share.
namespace game::CinderPipelineCommon {

struct Keyword {
  static constexpr std::string_view SHADOWS_SHADOWMASK = "SHADOWS_SHADOWMASK", QUALITY_HQ = "_QUALITY_HQ",
                                    PRE_TONEMAPPED = "_PRE_TONEMAPPED", HQ_DEV = "_HQ_DEV",
                                    FRAMEBUFFER_ARGB2101010 = "_FRAMEBUFFER_ARGB2101010", DOF = "_DOF",
                                    BLOOM = "_BLOOM", SHARPNESS = "_SHARPNESS", SCALED = "_SCALED",
                                    VIGNETTING = "_VIGNETTING";
};

// Passes in the order of drawing. A material that lacks one isn't drawn in it.
struct Pass {
  static constexpr std::string_view CinderForward = "CinderForward", SRPDefaultUnlit = "SRPDefaultUnlit",
                                    Outline = "Outline", ZPrime = "ZPrime", ForwardBase = "ForwardBase",
                                    PrepassBase = "PrepassBase", Always = "Always", Vertex = "Vertex",
                                    VertexLMRGBM = "VertexLMRGBM", VertexLM = "VertexLM", FadeDepth = "FadeDepth";
};

struct RT {
  static inline const ShaderName FrameBuffer = "_FrameBuffer", LowResFrameBuffer = "_LowResFrameBuffer", Blit = "_Blit",
                                 BrightPassBuffer = "_BrightPassBuffer", Bloom = "_Bloom", dofFinal = "_DOFFinal",
                                 ShadowBuffer = "_ShadowBuffer";
};

struct Uniform {
  static inline const ShaderName MainTex = "_MainTex", MainLightPosition = "_MainLightPosition",
                                 MainLightColor = "_MainLightColor", Spread = "_Spread",
                                 BrightThreshold = "_BrightThreshold", Exposure = "_Exposure";
};

// What is brighter than this glows. Frames with ten bits for each colour hold only a fifth of the light.
inline float BrightThreshold(engine::Format frame) { return frame == engine::Format::RGB10A2 ? 0.2f : 1.f; }

}  // namespace game::CinderPipelineCommon
