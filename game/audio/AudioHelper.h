#pragma once
#include <string>
#include <string_view>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class SoundEvents;
}

namespace game {

struct AudioGroupPlace {
  std::string_view typeFolder = {}, bus = {};
  Ref<SceneObject> dynamicParent = {};  // holds a file's several groups until the sound board has them
};

// Sounds by name. What is missing stays silent.
struct AudioHelper {
  enum class AudioEventType { General, MusicEvent, SFXEvent };

  static constexpr std::string_view DefaultGUISoundPath = "GUISounds", JumpPadGroup = "JumpPadSounds";
  static constexpr std::string_view ClickSound = "sound_click", OpenWindowSound = "sound_open_window";
  static constexpr std::string_view DefaultMusicEventName = "SetDefaultMusic", BattleMusicEventName = "SetBattleMusic";
  static constexpr std::string_view AdventureMusicEventName = "SetAdventureMusic";
  static constexpr std::string_view AdventureBattleMusicEventName = "SetAdventureBattleMusic";
  static constexpr std::string_view TutorialBattleMusic = "SetTutorialBattleMusic";

  static void playGUISounds(std::string_view variation);
  static void playSound(std::string_view group, std::string_view variation);
  static void play3DSounds(std::string_view group, SceneObject& at, std::string_view variation = {});
  static void PlaySounds(std::string_view group, SceneObject& follow);
  static void StopSound(std::string_view group, Ref<SceneObject> startedAt = {});  // null: stops it everywhere
  static void fireAudioEvent(std::string_view event, AudioEventType, SceneObject& origin);

  // From 0 to 1. At 0 the sounds or the music are also unloaded, until the volume rises again.
  static void changeSFXVolume(float volume);
  static void changeMusicVolume(float volume);
  static bool sfxEnabled();
  static bool musicEnabled();
  static void SetSfxEnabled(bool enabled);
  static void SetMusicEnabled(bool enabled);
  static void ChangeBusVolume(std::string_view bus, float volume);
  static void ChangeSnapshot(std::string_view name, float seconds);

  // Returns null if the group is there already, if sounds are off, or after loading a file with several groups.
  static Ref<SceneObject> loadAudioGroup(std::string_view group, const AudioGroupPlace& place = {});
  static void unloadAudioGroup(std::string_view group);
  static void unloadAllDynamicAudioGroups();  // those from files with several groups
  static Ref<engine::SoundEvents> loadAudioEvent(std::string_view event);

  static std::string_view getVariationNameWithoutIndex(std::string_view name);  // "shot_12" becomes "shot"
};

}  // namespace game
