#pragma once
#include <string>

#include "engine/assets/Record.h"
#include "engine/audio/SoundEvents.h"
#include "game/foundation/Game.h"

namespace game {

// Brings the sound events of a name along with a scene, as its music.
class AudioGroupLoader : public Component {
 public:
  std::string groupName;

  void createAudioGroup();
  void destroyAudioGroup();

  void OnStart() override { createAudioGroup(); }
  void OnDestroy() override { destroyAudioGroup(); }

  static void Fields(auto&& field) { field(Names<&AudioGroupLoader::groupName>); }

 private:
  Ref<SoundEvents> m_audioEvent;
};

}  // namespace game
