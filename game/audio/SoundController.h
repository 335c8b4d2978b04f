#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

struct IWeaponController;

// The sounds of one object, by what happens to it: "Use", "Explosion", "Impact".
class SoundController : public Component {
 public:
  struct AudioGroup {
    std::string _name;  // the type of sound
    std::string _audioGroupName;
    bool _canStop = false;
    bool _follow = true;  // moves with the object; false: stays where it began

    static void Fields(auto&& field) {
      using T = AudioGroup;
      field(Names<&T::_name, &T::_audioGroupName, &T::_canStop, &T::_follow>);
    }
  };
  struct AudioGroupsCollection {
    std::string _type;  // the folder
    std::string _busName = "Interaction";
    std::vector<AudioGroup> _audioGroups;

    static void Fields(auto&& field) {
      using T = AudioGroupsCollection;
      field(Names<&T::_type, &T::_busName, &T::_audioGroups>);
    }
  };

  virtual void MakeSound(std::string_view soundType);
  const AudioGroup* GetAudioGroupForSoundType(std::string_view soundType) const;  // null: none

  // What this object has started; StopSound stops a group everywhere.
  void StopAllSounds();  // that may be stopped
  void StopAllSoundsWithIgnore();
  void StopSound(std::string_view audioGroup);
  void UnloadAllSounds();

  void OnCreate() override;
  void OnDestroy() override { StopAllSoundsWithIgnore(); }

  static void Fields(auto&& field) {
    field("_audioGroupsCollection", &SoundController::m_audioGroupsCollection);
    field("MakeSound", &SoundController::MakeSound);
    field("StopAllSounds", &SoundController::StopAllSounds);
  }

 private:
  std::vector<AudioGroupsCollection> m_audioGroupsCollection;
};

// Of a character whom others hear. "Weapon/Shot" is for the weapon in its hands.
class TPSSoundCotroller : public BaseGameObject {
 public:
  void MakeSound(std::string_view soundType);
  void OnWeaponChanged(IWeaponController& weapon);

  void OnStart() override { StartRoutine(Bind()); }

  static void Fields(auto&& field) { field("MakeSound", &TPSSoundCotroller::MakeSound); }

 private:
  Routine Bind();

  Ref<SoundController> m_soundController, m_weaponSoundController;
};

}  // namespace game
