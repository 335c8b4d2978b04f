#include "game/audio/SoundController.h"

#include <ranges>

#include "engine/audio/Sounds.h"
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
      AudioHelper::loadAudioGroup(collection.type, group.audioGroupName, collection.busName);
    }
  }
}

void SoundController::MakeSound(std::string_view soundType) {
  const AudioGroup* group = GetAudioGroupForSoundType(soundType);
  if (!group) return;
  Sounds::Play(group->audioGroupName, {}, Object(), group->follow);
}

void SoundController::LeaveSound(std::string_view soundType, SceneObject& at) const {
  if (const AudioGroup* group = GetAudioGroupForSoundType(soundType)) Sounds::Play(group->audioGroupName, {}, at);
}

const SoundController::AudioGroup* SoundController::GetAudioGroupForSoundType(std::string_view soundType) const {
  for (const AudioGroup& group : GroupsOf(m_audioGroupsCollection)) {
    if (group.name == soundType) return &group;
  }
  return nullptr;
}

void SoundController::StopAllSounds() {
  for (const AudioGroup& group : GroupsOf(m_audioGroupsCollection)) {
    if (group.canStop) Sounds::Stop(group.audioGroupName, Object());
  }
}

void SoundController::StopAllSoundsWithIgnore() {
  for (const AudioGroup& group : GroupsOf(m_audioGroupsCollection)) {
    Sounds::Stop(group.audioGroupName, Object());
  }
}

static const Registered<SoundController> registered;

}  // namespace game
