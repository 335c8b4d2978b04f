#pragma once
#include <limits>
#include <optional>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

class Collider;

struct RayHit {
  Ref<Collider> collider;
  Vec3 point{0}, normal{0};
  float distance = 0;

  // The object of the collider. Object().Root() is the whole player, for example.
  SceneObject& Object() const;
};

enum class Triggers { Ignore, Report };

// Questions about colliders. The answers are about where everything stands now, not where it stood in the last physics
// step. A surface is hit from outside only: a ray that starts inside a collider doesn't hit it.
struct Physics {
  static constexpr float Endless = std::numeric_limits<float>::infinity();
  static constexpr LayerMask AllLayers{~0u};
  // All layers but "Ignore Raycast".
  static LayerMask CastLayers();

  // The ray's direction may have any length. If it isn't finite, the ray hits nothing.
  static std::optional<RayHit> Cast(const Ray& ray, float length = Endless, LayerMask layers = CastLayers(),
                                    Triggers triggers = Triggers::Ignore);
  static std::optional<RayHit> CastLine(Vec3 from, Vec3 to, LayerMask layers = CastLayers(),
                                        Triggers triggers = Triggers::Ignore);
  // All hits, the nearest first, each collider once.
  static std::vector<RayHit> CastAll(const Ray& ray, float length = Endless, LayerMask layers = CastLayers(),
                                     Triggers triggers = Triggers::Ignore);
  // The colliders that a ball touches or lies in. Only a closed mesh has an inside.
  static std::vector<Ref<Collider>> Overlap(Vec3 centre, float radius, LayerMask layers = CastLayers(),
                                            Triggers triggers = Triggers::Ignore);

  static Vec3 Gravity();
  // Whether things on two layers run into each other, and triggers there feel them. Rays don't ask this: they have a
  // mask of layers. A change counts at once.
  static bool DoLayersMeet(int a, int b);
  static void SetLayersMeet(int a, int b, bool meet);
};

}  // namespace engine
