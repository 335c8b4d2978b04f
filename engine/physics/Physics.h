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

  // The collider's own; the whole player is Object().Root().
  SceneObject& Object() const;
};

enum class Triggers { Ignore, Report };

// Questions about colliders. The answer holds for this moment, whatever has moved since the last step. A surface is hit
// from outside only: a ray that starts inside a collider doesn't report it.
struct Physics {
  static constexpr float Endless = std::numeric_limits<float>::infinity();
  static constexpr LayerMask AllLayers{~0u};
  // All but "Ignore Raycast".
  static LayerMask CastLayers();

  // The direction may have any length; what isn't finite hits nothing.
  static std::optional<RayHit> Cast(const Ray& ray, float length = Endless, LayerMask layers = CastLayers(),
                                    Triggers triggers = Triggers::Ignore);
  static std::optional<RayHit> CastLine(Vec3 from, Vec3 to, LayerMask layers = CastLayers(),
                                        Triggers triggers = Triggers::Ignore);
  // Nearest first, each collider once.
  static std::vector<RayHit> CastAll(const Ray& ray, float length = Endless, LayerMask layers = CastLayers(),
                                     Triggers triggers = Triggers::Ignore);
  // What a ball touches or lies in; a mesh has an inside when it is closed.
  static std::vector<Ref<Collider>> Overlap(Vec3 centre, float radius, LayerMask layers = CastLayers(),
                                            Triggers triggers = Triggers::Ignore);

  static Vec3 Gravity();
  // Which layers run into and feel each other; rays go by their mask only. A change counts for everybody, at once.
  static bool DoLayersMeet(int a, int b);
  static void SetLayersMeet(int a, int b, bool meet);
};

}  // namespace engine
