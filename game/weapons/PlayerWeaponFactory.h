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
  Vec3 Position{0}, Rotation{0};  // Rotation in degrees
};

struct Hand {  // where a player's weapons hang
  Ref<SceneObject> parent;
  Vec3 position{0}, rotation{0};  // rotation in degrees
  bool isFirstPerson = false;
};

// Makes what a player holds, and puts it into the hand.
struct PlayerWeaponFactory {
  // Answers in a later frame; with null if there is no such model, or the hand has gone meanwhile.
  static void CreateWeapon(std::string_view resourceName, const Hand& hand, Delegate<Ref<SceneObject>> result);
  // Like CreateWeapon, but only for guns that are in the server's table: another client may claim any gun.
  static void CreateMainWeapon(const MainWeaponModel& equipped, const Hand& hand, Delegate<Ref<SceneObject>> result);
  // Makes a weapon at once, from "Weapons/Prefabs", and hides it. Null: there is no such model.
  static Ref<IWeaponController> CreateWeaponController(std::string_view subPath, std::string_view weaponName,
                                                       const Hand& hand);
  // Null: there is no such ability.
  static Ref<SceneObject> CreateActiveAbility(std::string_view abilityName, const Hand& hand);
  static void PlaceWeaponToHolder(SceneObject& weapon, const Hand& hand);

 private:
  static Ref<SceneObject> Create(const std::string& path, const Hand& hand);
};

}  // namespace game
