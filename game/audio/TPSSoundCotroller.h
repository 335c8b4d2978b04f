#pragma once
#include <string_view>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

class SoundController;
struct IPlayerWeaponController;

// Of a character whom others hear. "Weapon/Shot" is for the weapon in its hands.
class TPSSoundCotroller : public BaseGameObject {
 public:
  void MakeSound(std::string_view soundType);

  void OnStart() override;

  static void Fields(auto&& field) { field(Names<&TPSSoundCotroller::MakeSound>); }

 private:
  Ref<SoundController> SoundsOfWeapon() const;

  Ref<SoundController> m_soundController;
  Ref<IPlayerWeaponController> m_weapons;
};

}  // namespace game
