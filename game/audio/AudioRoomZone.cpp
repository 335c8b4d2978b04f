#include "game/audio/AudioRoomZone.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/core/Engine.h"
#include "game/foundation/CinderLog.h"

namespace game {
namespace {

constexpr const char* DefaultSnapshot = "Snapshot";
constexpr float BlendSeconds = 0.1f;

Global<std::vector<AudioRoomZone*>> zones;  // that have a listener

}  // namespace

Routine AudioRoomZone::AwaitListener() {
  if (!m_audioMixer || !m_audioMixer->snapshots.contains(m_snapshot)) {
    CinderLog::LogWarning("AudioMixer or Snapshot are null. The zone will be destroyed.");
    Object().Destroy();
    co_return;
  }
  co_await until([] { return AudioListener::Current() != nullptr; });
  m_audioListener = AudioListener::Current()->Object();
  zones->push_back(this);
}

void AudioRoomZone::OnFrame() {
  if (!m_audioListener) return;
  const float distance = glm::distance(m_audioListener->Position(), Object().Position());
  m_weight = std::min(InverseLerp(m_minDistance, m_maxDistance, distance), m_maxWeight);
  SetMainWeight();
}

void AudioRoomZone::OnDestroy() { std::erase(*zones, this); }

void AudioRoomZone::SetMainWeight() const {
  float sum = 0;
  for (const AudioRoomZone* zone : *zones) {
    if (zone->m_audioMixer == m_audioMixer && zone->m_snapshot == m_snapshot) sum += zone->m_weight;
  }
  m_audioMixer->Blend({{DefaultSnapshot, std::max(1 - sum, 0.0f)}, {m_snapshot, sum}}, BlendSeconds);
}

static const Registered<AudioRoomZone> registered;

}  // namespace game
