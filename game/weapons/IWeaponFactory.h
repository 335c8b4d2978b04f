#pragma once
#include <string_view>

#include "engine/core/Event.h"
#include "game/data/weapons/WeaponPreset.h"

namespace engine {
class SceneObject;
}

namespace game {

enum class WeaponVisionType { FirstPerson, ThirdPerson, Shop };
enum class OperationPriority { Low, Medium, High };

struct IWeaponFactory {
  virtual ~IWeaponFactory() = default;
  virtual Ref<IWeaponPreset> GetWeaponPreset(std::string_view name) = 0;  // shared; none: no such weapon
  virtual void GetWeapon(std::string_view name, WeaponVisionType, OperationPriority,
                         Delegate<Ref<SceneObject>> onComplete) = 0;  // always called; none: no such weapon
};

// Makes the models, one at a time. In the registry.
struct IWeaponInstantiationManager {
  virtual ~IWeaponInstantiationManager() = default;
  virtual void Clear() = 0;  // forgets what waits
};

// Gives a weapon's model one of its skins; "": the first.
void TryPaintWeaponGameObject(Ref<WeaponSkinContainer> skins, SceneObject& weapon, std::string_view skinId);

}  // namespace game
