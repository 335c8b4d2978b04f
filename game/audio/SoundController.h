#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// The sounds of one object, by what happens to it: "Use", "Explosion", "Impact".
class SoundController : public Component {
 public:
  struct AudioGroup {
    std::string name;  // the type of sound, like "Explosion"
    std::string audioGroupName;
    bool canStop = false;
    bool follow = true;  // moves with the object; false: stays where it began
  };
  struct AudioGroupsCollection {
    std::string type;  // folder of the groups' files, like "Battle"
    std::string busName = "Interaction";
    std::vector<AudioGroup> audioGroups;
  };

  virtual void MakeSound(std::string_view soundType);
  void LeaveSound(std::string_view soundType, SceneObject& at) const;             // the sound outlasts this object
  const AudioGroup* GetAudioGroupForSoundType(std::string_view soundType) const;  // null: it has no such sound

  // StopAllSounds and StopAllSoundsWithIgnore stop only what this object has started, StopSound a group everywhere.
  void StopAllSounds();            // only those with canStop
  void StopAllSoundsWithIgnore();  // also those without canStop
  void StopSound(std::string_view audioGroup);
  void UnloadAllSounds();

  void OnCreate() override;
  void OnDestroy() override { StopAllSoundsWithIgnore(); }

  static void Fields(auto&& field) {
    field(
        Names<&SoundController::m_audioGroupsCollection, &SoundController::MakeSound, &SoundController::StopAllSounds>);
  }

 private:
  std::vector<AudioGroupsCollection> m_audioGroupsCollection;
};

}  // namespace game
