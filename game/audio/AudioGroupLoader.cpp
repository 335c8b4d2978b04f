#include "game/audio/AudioGroupLoader.h"

#include "game/audio/AudioHelper.h"

namespace game {

void AudioGroupLoader::createAudioGroup() {
  if (!m_audioEvent) m_audioEvent = AudioHelper::loadAudioEvent(groupName);
  if (m_audioEvent) m_audioEvent->Object().SetParent(Object(), Keep::LocalPose);
}

void AudioGroupLoader::destroyAudioGroup() {
  if (m_audioEvent) m_audioEvent->Object().Destroy();
  m_audioEvent = nullptr;
}

static const Registered<AudioGroupLoader> registered;

}  // namespace game
