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

// Leaves the marks of all shots. In the registry.
struct IDecalsManager {
  virtual ~IDecalsManager() = default;
  // Pools for the marks of a group, so that the first one isn't made in the middle of a fight. No such group: nothing.
  virtual void LoadSpecialDecals(std::string_view groupName) = 0;
};

}  // namespace game
