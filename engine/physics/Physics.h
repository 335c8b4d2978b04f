#pragma once
#include <limits>
#include <optional>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

// Questions about colliders. The answer holds for this moment, whatever has moved since the last step.
class Collider;
struct RayHit {
  Ref<Collider> collider;
  Vec3 point{0}, normal{0};
  float distance = 0;
  SceneObject& Object() const;  // the collider's own; the whole player is Object().Root()
};
enum class Triggers { Ignore, Report };
struct Physics {
  static constexpr float Endless = std::numeric_limits<float>::infinity();
  static LayerMask CastLayers();  // all but "Ignore Raycast"; where a Part says "all layers": LayerMask{~0u}
  static std::optional<RayHit> Cast(const Ray&, float length = Endless, LayerMask = CastLayers(),
                                    Triggers = Triggers::Ignore);
  static std::optional<RayHit> CastLine(Vec3 from, Vec3 to, LayerMask = CastLayers(), Triggers = Triggers::Ignore);
  static std::vector<RayHit> CastAll(const Ray&, float length = Endless, LayerMask = CastLayers(),
                                     Triggers = Triggers::Ignore);
  // nearest first, each collider once
  static std::vector<Ref<Collider>> Overlap(Vec3 centre, float radius, LayerMask = CastLayers(),
                                            Triggers = Triggers::Ignore);
  static Vec3 Gravity();
  static bool DoLayersMeet(int a, int b);
  static void SetLayersMeet(int a, int b, bool meet);  // for everybody, at once
};

}  // namespace engine
