#pragma once
#include <string_view>
#include "game/foundation/BaseGameObject.h"

namespace game {

// The sounds of one object, by what happens to it: "Use", "Explosion", "Impact".
class SoundController : public Component {
 public:
  virtual void MakeSound(std::string_view soundType);
  void StopAllSounds();  // that may be stopped
  void StopAllSoundsWithIgnore();
  void UnloadAllSounds();
};

// Of a character whom others hear. "Weapon/Shot" is for the weapon in its hands.
class TPSSoundCotroller : public BaseGameObject {
 public:
  void MakeSound(std::string_view soundType);
  void OnWeaponChanged(SceneObject& weapon);
};

}  // namespace game
