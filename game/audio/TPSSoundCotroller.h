#pragma once
#include <string_view>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

class SoundController;
struct IGamePlayerController;
struct IWeaponController;

// Makes the sounds of a character that isn't the local player. "Weapon/Shot" is the sound "Shot" of its weapon.
class TPSSoundCotroller : public BaseGameObject {
 public:
  void MakeSound(std::string_view soundType);
  void OnWeaponChanged(IWeaponController& weapon);

  void OnStart() override;

  static void Fields(auto&& field) { field(Names<&TPSSoundCotroller::MakeSound>); }

 private:
  Ref<IGamePlayerController> m_player;
  Ref<SoundController> m_soundController, m_weaponSoundController;
};

}  // namespace game
