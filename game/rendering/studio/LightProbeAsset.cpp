#include "game/rendering/studio/LightProbeAsset.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Files.h"
#include "engine/render/Texture.h"

namespace game {

LightProbe LightProbeGrabTool::LoadProbe(const LightProbeAsset& data) {
  LightProbe probe;
  const std::vector<float>* channels[] = {&data.valuesR, &data.valuesG, &data.valuesB};
  for (std::size_t i = 0; i < 3; ++i) {
    std::copy_n(channels[i]->begin(), std::min(channels[i]->size(), probe.c[i].size()), probe.c[i].begin());
  }
  return probe;
}

bool LutGen::LUT() {
  std::vector<std::uint8_t> channels;
  for (int i = 0; i < 4; ++i) {
    const float falloff = std::pow(1 - std::sqrt(float(i) / 3), 2.f);
    channels.insert(channels.end(), 4, std::uint8_t(std::lround(falloff * 255)));
  }
  Texture& texture = Texture::Create({.width = 4});
  texture.Write(channels);
  const bool isWritten = WriteFile(Folders::Data() / "Lut4.png", texture.ToPng());
  texture.Destroy();
  return isWritten;
}

static const Registered<LightProbeAsset> asset;

}  // namespace game
