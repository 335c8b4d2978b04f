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
  virtual Ref<IWeaponPreset> GetWeaponPreset(std::string_view name) = 0;  // shared by all callers; null: no such weapon
  virtual void GetWeapon(std::string_view name, WeaponVisionType, OperationPriority,
                         Delegate<Ref<SceneObject>> onComplete) = 0;  // always called; null: no such weapon
};

// Makes the models of weapons, one at a time. FindController finds it.
struct IWeaponInstantiationManager {
  virtual ~IWeaponInstantiationManager() = default;
  virtual void Clear() = 0;  // answers all waiting requests with null
};

// Gives a weapon's model one of its skins; an empty id means the first.
void TryPaintWeaponGameObject(Ref<WeaponSkinContainer> skins, SceneObject& weapon, std::string_view skinId);

}  // namespace game
