#include "game/rendering/studio/LightProbeAsset.h"

#include <algorithm>

namespace game {

LightProbe LightProbeGrabTool::LoadProbe(const LightProbeAsset& data) {
  LightProbe probe;
  const std::vector<float>* channels[] = {&data.valuesR, &data.valuesG, &data.valuesB};
  for (std::size_t i = 0; i < 3; ++i) {
    std::copy_n(channels[i]->begin(), std::min(channels[i]->size(), probe.c[i].size()), probe.c[i].begin());
  }
  return probe;
}

static const Registered<LightProbeAsset> asset;

}  // namespace game
