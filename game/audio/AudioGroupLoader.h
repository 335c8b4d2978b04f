#pragma once
#include <string>
#include <string_view>

#include "engine/assets/Record.h"
#include "engine/audio/SoundEvents.h"
#include "game/foundation/Game.h"

namespace game {

// Loads sounds with its scene: the events called `groupName`, and the group of that name. Name its object so, too.
class AudioGroupLoader : public Component {
 public:
  bool loadGroup = false;  // false: events only, as music does
  std::string groupName;
  bool autoDestroyDynamicGroup = false;  // also unloads groups that a SoundGroupCreator below it has made

  void createAudioGroup();
  void destroyAudioGroup();
  static std::string findGroupName(std::string_view name, int index);  // first free one of "name", "name_1", "name_2"

  void OnStart() override { createAudioGroup(); }
  void OnDestroy() override { destroyAudioGroup(); }

  static void Fields(auto&& field) {
    using T = AudioGroupLoader;
    field(Names<&T::loadGroup, &T::groupName, &T::autoDestroyDynamicGroup>);
  }

 private:
  Ref<SceneObject> m_currentGroup;
  Ref<SoundEvents> m_audioEvent;
};

}  // namespace game
