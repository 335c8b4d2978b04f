#include "game/audio/SoundController.h"

#include <algorithm>

#include "game/audio/AudioHelper.h"

namespace game {

void SoundController::OnCreate() {
  for (const AudioGroupsCollection& collection : m_audioGroupsCollection) {
    for (const AudioGroup& group : collection._audioGroups) {
      AudioHelper::loadAudioGroup(group._audioGroupName, {.typeFolder = collection._type, .bus = collection._busName});
    }
  }
}

void SoundController::MakeSound(std::string_view soundType) {
  const AudioGroup* group = GetAudioGroupForSoundType(soundType);
  if (!group) return;
  if (group->_follow) {
    AudioHelper::PlaySounds(group->_audioGroupName, Object());
  } else {
    AudioHelper::play3DSounds(group->_audioGroupName, Object());
  }
}

const SoundController::AudioGroup* SoundController::GetAudioGroupForSoundType(std::string_view soundType) const {
  for (const AudioGroupsCollection& collection : m_audioGroupsCollection) {
    const auto found = std::ranges::find(collection._audioGroups, soundType, &AudioGroup::_name);
    if (found != collection._audioGroups.end()) return &*found;
  }
  return nullptr;
}

void SoundController::StopAllSounds() {
  for (const AudioGroupsCollection& collection : m_audioGroupsCollection) {
    for (const AudioGroup& group : collection._audioGroups) {
      if (group._canStop) AudioHelper::StopSound(group._audioGroupName, Object());
    }
  }
}

void SoundController::StopAllSoundsWithIgnore() {
  for (const AudioGroupsCollection& collection : m_audioGroupsCollection) {
    for (const AudioGroup& group : collection._audioGroups) AudioHelper::StopSound(group._audioGroupName, Object());
  }
}

void SoundController::StopSound(std::string_view audioGroup) { AudioHelper::StopSound(audioGroup); }

void SoundController::UnloadAllSounds() {
  for (const AudioGroupsCollection& collection : m_audioGroupsCollection) {
    for (const AudioGroup& group : collection._audioGroups) AudioHelper::unloadAudioGroup(group._audioGroupName);
  }
}

static const Registered<SoundController> registered;

}  // namespace game
