#include "engine/render/Light.h"

#include <algorithm>

#include "engine/render/drawing/RenderWorld.h"

namespace engine {

namespace {

const Registered<Light> light;
const Registered<SceneLight> sceneLight;
const Registered<ProbeSet> probeSet;

struct Share {
  std::size_t probe = 0;
  float weight = 0;
};

// The four probes nearest to a place; their weights add up to 1.
std::array<Share, 4> Nearest(const std::vector<Vec3>& places, Vec3 to) {
  std::array<Share, 4> nearest{};
  for (std::size_t i = 0; i < places.size(); ++i) {
    const Vec3 away = places[i] - to;
    const float square = glm::dot(away, away) + 1e-4f;
    if (square * nearest.back().weight > 1) continue;  // farther than the four found so far, as most are
    Share share{i, 1 / square};
    for (Share& kept : nearest) {
      if (share.weight > kept.weight) std::swap(share, kept);
    }
  }
  float sum = 0;
  for (const Share& share : nearest) sum += share.weight;
  for (Share& share : nearest) share.weight /= sum;
  return nearest;
}

}  // namespace

Color LightProbe::Towards(Vec3 d) const {
  const std::array basis{1.f, d.x, d.y, d.z, d.x * d.y, d.y * d.z, 3 * d.z * d.z - 1, d.x * d.z, d.x * d.x - d.y * d.y};
  std::array<float, 3> sums{};
  for (std::size_t channel = 0; channel < 3; ++channel) {
    for (std::size_t i = 0; i < 9; ++i) sums[channel] += c[channel][i] * basis[i];
    sums[channel] = std::max(sums[channel], 0.f);
  }
  return {sums[0], sums[1], sums[2], 1};
}

LightProbe LightProbe::Between(Color sky, Color ground) {
  const std::array above{sky.r, sky.g, sky.b}, below{ground.r, ground.g, ground.b};
  LightProbe probe;
  for (std::size_t channel = 0; channel < 3; ++channel) {
    probe.c[channel][0] = (above[channel] + below[channel]) / 2;
    probe.c[channel][2] = (above[channel] - below[channel]) / 2;
  }
  return probe;
}

void ProbeSet::OnLoad() {
  probes.resize(coefficients.size() / 27);
  for (std::size_t i = 0; i < probes.size() * 27; ++i) probes[i / 27].c[i % 27 / 9][i % 9] = coefficients[i];
}

LightProbe SceneLight::At(Vec3 place) const {
  const bool hasProbes = baked && !baked->places.empty() && baked->probes.size() == baked->places.size();
  if (!hasProbes) return LightProbe::Between(sky, ground);
  LightProbe mixed;
  for (const Share& share : Nearest(baked->places, place)) {
    const LightProbe& probe = baked->probes[share.probe];
    for (std::size_t i = 0; i < 27; ++i) mixed.c[i / 9][i % 9] += share.weight * probe.c[i / 9][i % 9];
  }
  return mixed;
}

float SceneLight::Mix(Vec3 place, std::span<const float> values) const {
  if (!baked || baked->places.empty() || values.size() < baked->places.size()) return 1;
  float mixed = 0;
  for (const Share& share : Nearest(baked->places, place)) mixed += share.weight * values[share.probe];
  return mixed;
}

void Light::OnEnable() { RenderWorld::Current().lights.push_back(this); }
void Light::OnDisable() { std::erase(RenderWorld::Current().lights, this); }

}  // namespace engine
