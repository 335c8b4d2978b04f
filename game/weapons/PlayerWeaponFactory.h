#pragma once
#include <string_view>

#include "engine/core/Scene.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

struct Hand {  // where somebody's things hang
  Ref<SceneObject> parent;
  Vec3 position{0}, rotation{0};  // degrees
  bool isFirstPerson = false;
};

// Makes what one player holds, and puts it into the hand.
struct PlayerWeaponFactory {
  // Answered in a later frame, with none where there is no such model or where the hand has gone meanwhile.
  static void CreateWeapon(std::string_view resourceName, const Hand& hand, Delegate<Ref<SceneObject>> result);
  // None: no such ability.
  static Ref<SceneObject> CreateActiveAbility(std::string_view abilityName, const Hand& hand);
  static void PlaceWeaponToHolder(SceneObject& weapon, const Hand& hand);
};

}  // namespace game
