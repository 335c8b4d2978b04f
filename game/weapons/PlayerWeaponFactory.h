#pragma once
#include <string>
#include <string_view>

#include "engine/core/Scene.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

struct IWeaponController;
struct MainWeaponModel;

struct WeaponNameWithPosition {
  std::string Name;
  Vec3 Position{0}, Rotation{0};  // degrees
};

struct Hand {  // where somebody's things hang
  Ref<SceneObject> parent;
  Vec3 position{0}, rotation{0};  // degrees
  bool isFirstPerson = false;
};

// Makes what one player holds, and puts it into the hand.
struct PlayerWeaponFactory {
  // Answered in a later frame, with none where there is no such model or where the hand has gone meanwhile.
  static void CreateWeapon(std::string_view resourceName, const Hand& hand, Delegate<Ref<SceneObject>> result);
  // The same for a gun that the server's table has: its owner's word for it isn't enough.
  static void CreateMainWeapon(const MainWeaponModel& equipped, const Hand& hand, Delegate<Ref<SceneObject>> result);
  // At once, from "Weapons/Prefabs", and hidden. None: there is no such model.
  static Ref<IWeaponController> CreateWeaponController(std::string_view subPath, std::string_view weaponName,
                                                       const Hand& hand);
  // None: no such ability.
  static Ref<SceneObject> CreateActiveAbility(std::string_view abilityName, const Hand& hand);
  static void PlaceWeaponToHolder(SceneObject& weapon, const Hand& hand);

 private:
  static Ref<SceneObject> Create(const std::string& path, const Hand& hand);
};

}  // namespace game
