#include "engine/physics/Physics.h"

#include <algorithm>
#include <array>

#include "engine/core/Engine.h"
#include "engine/core/PlainText.h"
#include "engine/physics/PhysicsSettings.h"
#include "engine/physics/space/Space.h"

namespace engine {
namespace {

constexpr int LayerCount = 32;

struct Rules {
  Rules();
  Vec3 gravity{0, -9.81f, 0};
  LayerMask castLayers;
  std::array<std::uint32_t, LayerCount> meets;  // for each layer, a bit for every layer that it meets

  void Set(int a, int b, bool meet) {
    for (auto [one, other] : {std::pair(a, b), std::pair(b, a)}) {
      const std::uint32_t bit = 1u << (other & 31);
      std::uint32_t& all = meets[one & 31];
      all = meet ? all | bit : all & ~bit;
    }
  }
};

std::vector<int> LayersIn(const std::string& names) {
  std::vector<int> layers;
  for (const std::string& name : WordsIn(names))
    if (const int layer = Layers::Index(name); layer >= 0) layers.push_back(layer);
  return layers;
}

Rules::Rules() {
  const int ignored = Layers::Index("Ignore Raycast");
  castLayers.bits = ignored < 0 ? ~0u : ~(1u << ignored);
  const Ref<PhysicsSettings> settings = PhysicsSettings::Current();
  meets.fill(settings ? 0 : ~0u);
  if (!settings) return;
  gravity = settings->gravity;
  for (const PhysicsSettings::Meeting& meeting : settings->meet)
    for (int left : LayersIn(meeting.left))
      for (int right : LayersIn(meeting.right)) Set(left, right, true);
}

Global<Rules> rules;

std::optional<RayLine> LineOf(const Ray& ray) {
  const Vec3 sizes = glm::abs(ray.direction);
  const float largest = std::max({sizes.x, sizes.y, sizes.z});  // scaled to 1 below: a tiny number's square may be 0
  if (!IsFinite(ray.origin) || !IsFinite(ray.direction) || !(largest > 0)) return std::nullopt;
  return RayLine(ray.origin, glm::normalize(ray.direction / largest));
}

RayHit ToRayHit(const Space::Hit& hit, const RayLine& ray) {
  const float distance = hit.where.distance;
  return {hit.place->collider, ray.origin + ray.direction * distance, hit.place->shape.Normal(ray, hit.where),
          distance};
}

}  // namespace

SceneObject& RayHit::Object() const { return collider->Object(); }

LayerMask Physics::CastLayers() { return rules->castLayers; }

std::optional<RayHit> Physics::Cast(const Ray& ray, float length, LayerMask layers, Triggers triggers) {
  const std::optional<RayLine> line = LineOf(ray);
  if (!line || !(length > 0)) return std::nullopt;
  const Space::Hit hit = Space::Now().Cast(*line, length, {layers, triggers});
  return hit.place ? std::optional(ToRayHit(hit, *line)) : std::nullopt;
}

std::optional<RayHit> Physics::CastLine(Vec3 from, Vec3 to, LayerMask layers, Triggers triggers) {
  return Cast({from, to - from}, glm::distance(from, to), layers, triggers);
}

std::vector<RayHit> Physics::CastAll(const Ray& ray, float length, LayerMask layers, Triggers triggers) {
  std::vector<RayHit> all;
  const std::optional<RayLine> line = LineOf(ray);
  if (!line || !(length > 0)) return all;
  for (const Space::Hit& hit : Space::Now().CastAll(*line, length, {layers, triggers}))
    all.push_back(ToRayHit(hit, *line));
  return all;
}

std::vector<Ref<Collider>> Physics::Overlap(Vec3 centre, float radius, LayerMask layers, Triggers triggers) {
  std::vector<Ref<Collider>> touched;
  if (!IsFinite(centre) || !std::isfinite(radius) || radius < 0) return touched;
  const Shape ball({centre, centre}, radius);
  const Space::Filter filter{layers, triggers};
  Space::Now().ForEachNear(ball.WorldBounds(), [&](const Space::Place& place) {
    if (filter.Takes(*place.collider) && ball.Touches(place.shape)) touched.push_back(place.collider);
  });
  std::ranges::sort(touched, {}, [](const Ref<Collider>& collider) { return collider->Id(); });
  return touched;
}

Vec3 Physics::Gravity() { return rules->gravity; }

bool Physics::DoLayersMeet(int a, int b) { return rules->meets[a & 31] >> (b & 31) & 1; }

void Physics::SetLayersMeet(int a, int b, bool meet) { rules->Set(a, b, meet); }

}  // namespace engine
