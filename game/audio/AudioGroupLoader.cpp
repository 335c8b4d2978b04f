#include "game/audio/AudioGroupLoader.h"

#include <algorithm>

#include "engine/audio/Sounds.h"
#include "game/audio/AudioHelper.h"

namespace game {

void AudioGroupLoader::createAudioGroup() {
  if (!m_audioEvent) m_audioEvent = AudioHelper::loadAudioEvent(groupName);
  if (m_audioEvent) m_audioEvent->Object().SetParent(Object(), Keep::LocalPose);
  if (!loadGroup || m_currentGroup) return;
  Object().name = findGroupName(Object().name, 0);
  m_currentGroup = AudioHelper::loadAudioGroup(groupName, {.dynamicParent = Object()});
  if (m_audioEvent && !m_audioEvent->onStart.empty()) m_audioEvent->onStart.front().group = Object().name;
}

void AudioGroupLoader::destroyAudioGroup() {
  if (m_currentGroup) AudioHelper::unloadAudioGroup(m_currentGroup->name);
  if (m_audioEvent) m_audioEvent->Object().Destroy();
  m_currentGroup = nullptr;
  m_audioEvent = nullptr;
  const auto creator = autoDestroyDynamicGroup ? Object().FindInChildren<SoundGroupCreator>() : nullptr;
  if (!creator) return;
  for (const std::string& group : creator->Names()) AudioHelper::unloadAudioGroup(group);
}

std::string AudioGroupLoader::findGroupName(std::string_view name, int index) {
  const std::vector<Ref<SoundGroup>> groups = Scenes::FindAll<SoundGroup>(Which::All);
  for (;; ++index) {
    std::string candidate = std::string(name) + (index == 0 ? "" : "_" + std::to_string(index));
    if (std::ranges::none_of(groups, [&](const auto& group) { return group->Object().name == candidate; })) {
      return candidate;
    }
  }
}

static const Registered<AudioGroupLoader> registered;

}  // namespace game
