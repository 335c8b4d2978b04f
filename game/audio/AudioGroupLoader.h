#pragma once
#include <string>
#include <string_view>

#include "engine/assets/Record.h"
#include "engine/audio/SoundEvents.h"
#include "game/foundation/Game.h"

namespace game {

// Brings sounds along with a scene: the events of a name, and the group of that name. Its object should bear the name too.
class AudioGroupLoader : public Component {
 public:
  bool loadGroup = false;  // false: events only, as music does
  std::string groupName;
  bool autoDestroyDynamicGroup = false;  // with it go the groups that a creator below it has made

  void createAudioGroup();
  void destroyAudioGroup();
  static std::string findGroupName(std::string_view name, int index);  // free: "name", "name_1", "name_2"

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
