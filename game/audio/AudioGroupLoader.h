#pragma once
#include <string>
#include <string_view>

#include "engine/assets/Record.h"
#include "engine/audio/SoundEvents.h"
#include "game/foundation/Game.h"

namespace game {

// When its scene starts, loads the SoundEvents called `groupName`. With `loadGroup` it also loads the SoundGroup of
// that name; then the loader's own object must have the same name.
class AudioGroupLoader : public Component {
 public:
  bool loadGroup = false;  // true for sound effects, false for music
  std::string groupName;
  bool autoDestroyDynamicGroup = false;  // also unloads groups that a SoundGroupCreator below the loader has made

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
