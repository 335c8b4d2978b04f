#pragma once
#include "engine/core/Scene.h"
#include "game/data/weapons/WeaponPreset.h"

namespace engine {
class ParticleSystem;
}

namespace game {

class DecalController;
enum class DecalType { Player, Scene };

// Whatever bears the marks of shots.
struct IDecalsController {
  std::vector<Ref<ParticleSystem>> LastDecals;  // what the next mark interrupts
  virtual ~IDecalsController() = default;
  virtual SceneObject& Object() const = 0;
  virtual DecalType CurrentType() const = 0;
  virtual WeaponDecalType ForceDecalType() const = 0;  // in place of the shot's own; None: doesn't
  virtual bool ForceLocalDecal() const = 0;            // marks move with it
  virtual Ref<DecalController> CreateDecal(Vec3 position, Vec3 direction, Ref<SceneObject> hit,
                                           const SceneObject& prefab, Vec3 lookDirection) = 0;
};

}  // namespace game
