#include "game/audio/SoundController.h"

#include <ranges>

#include "game/audio/AudioHelper.h"

namespace game {
namespace {

auto GroupsOf(const std::vector<SoundController::AudioGroupsCollection>& collections) {
  return collections | std::views::transform(&SoundController::AudioGroupsCollection::audioGroups) | std::views::join;
}

}  // namespace

void SoundController::OnCreate() {
  for (const AudioGroupsCollection& collection : m_audioGroupsCollection) {
    for (const AudioGroup& group : collection.audioGroups) {
      AudioHelper::loadAudioGroup(group.audioGroupName, {.typeFolder = collection.type, .bus = collection.busName});
    }
  }
}

void SoundController::MakeSound(std::string_view soundType) {
  const AudioGroup* group = GetAudioGroupForSoundType(soundType);
  if (!group) return;
  if (group->follow) {
    AudioHelper::PlaySounds(group->audioGroupName, Object());
  } else {
    AudioHelper::play3DSounds(group->audioGroupName, Object());
  }
}

void SoundController::LeaveSound(std::string_view soundType, SceneObject& at) const {
  if (const AudioGroup* group = GetAudioGroupForSoundType(soundType))
    AudioHelper::play3DSounds(group->audioGroupName, at);
}

const SoundController::AudioGroup* SoundController::GetAudioGroupForSoundType(std::string_view soundType) const {
  for (const AudioGroup& group : GroupsOf(m_audioGroupsCollection)) {
    if (group.name == soundType) return &group;
  }
  return nullptr;
}

void SoundController::StopAllSounds() {
  for (const AudioGroup& group : GroupsOf(m_audioGroupsCollection)) {
    if (group.canStop) AudioHelper::StopSound(group.audioGroupName, Object());
  }
}

void SoundController::StopAllSoundsWithIgnore() {
  for (const AudioGroup& group : GroupsOf(m_audioGroupsCollection)) {
    AudioHelper::StopSound(group.audioGroupName, Object());
  }
}

void SoundController::StopSound(std::string_view audioGroup) { AudioHelper::StopSound(audioGroup); }

void SoundController::UnloadAllSounds() {
  for (const AudioGroup& group : GroupsOf(m_audioGroupsCollection)) AudioHelper::unloadAudioGroup(group.audioGroupName);
}

static const Registered<SoundController> registered;

}  // namespace game
