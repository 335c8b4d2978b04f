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
  std::vector<Ref<ParticleSystem>> LastDecals;  // particles of earlier marks; the next mark stops them
  virtual ~IDecalsController() = default;
  virtual SceneObject& Object() const = 0;
  virtual DecalType CurrentType() const = 0;
  virtual WeaponDecalType ForceDecalType() const = 0;  // replaces the shot's own type; None: doesn't
  virtual bool ForceLocalDecal() const = 0;            // true: all marks move with Object()
  virtual Ref<DecalController> CreateDecal(Vec3 position, Vec3 direction, Ref<SceneObject> hit,
                                           const SceneObject& prefab, Vec3 lookDirection) = 0;
};

// Leaves the marks of all shots. FindController finds it.
struct IDecalsManager {
  virtual ~IDecalsManager() = default;
  // Makes pools for a group's marks, so that the first mark isn't made in the middle of a fight. Ignores unknown names.
  virtual void LoadSpecialDecals(std::string_view groupName) = 0;
};

}  // namespace game
