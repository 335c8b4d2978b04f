#pragma once
#include <string_view>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
struct SoundEvents;
}

namespace game {

// Sounds that are loaded by name, and how loud they are. What is missing stays silent.
struct AudioHelper {
  static constexpr std::string_view DefaultGUISoundPath = "GUISounds", JumpPadGroup = "JumpPadSounds";
  static constexpr std::string_view ClickSound = "sound_click", OpenWindowSound = "sound_open_window";

  static void playGUISounds(std::string_view variation);

  // 0..1
  static void changeMusicVolume(float volume);  // 0 switches it off
  static void ChangeBusVolume(std::string_view bus, float volume);

  // Is there already: nothing.
  static void loadAudioGroup(std::string_view typeFolder, std::string_view group, std::string_view bus = {});
  static Ref<engine::SoundEvents> loadAudioEvent(std::string_view event);
};

}  // namespace game
