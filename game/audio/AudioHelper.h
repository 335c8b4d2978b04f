#pragma once
#include <string_view>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
struct SoundEvents;
}

namespace game {

// Sounds by name. What is missing stays silent.
struct AudioHelper {
  enum class AudioEventType { General, MusicEvent, SFXEvent };
  static constexpr std::string_view DefaultGUISoundPath = "GUISounds", JumpPadGroup = "JumpPadSounds";
  static constexpr std::string_view ClickSound = "sound_click", OpenWindowSound = "sound_open_window";
  static constexpr std::string_view DefaultMusicEventName = "SetDefaultMusic", BattleMusicEventName = "SetBattleMusic";
  static constexpr std::string_view TutorialBattleMusic = "SetTutorialBattleMusic";

  static void playGUISounds(std::string_view variation);
  static void playSound(std::string_view group, std::string_view variation);
  static void play3DSounds(std::string_view group, SceneObject& at, std::string_view variation = {});
  static void PlaySounds(std::string_view group, SceneObject& follow);
  static void StopSound(std::string_view group);
  static void fireAudioEvent(std::string_view event, AudioEventType, SceneObject& origin);

  static void changeSFXVolume(float);  // 0..1; 0 switches them off
  static void changeMusicVolume(float);
  static void ChangeBusVolume(std::string_view bus, float);
  static void ChangeSnapshot(std::string_view name, float seconds);

  // Groups that are only there while somebody needs them.
  static Ref<SceneObject> loadAudioGroup(std::string_view group, std::string_view typeFolder, std::string_view bus);
  static void unloadAudioGroup(std::string_view group);
  static void unloadAllDynamicAudioGroups();
  static Ref<SoundEvents> loadAudioEvent(std::string_view event);
};

}  // namespace game
