#include "game/audio/AudioRoomZone.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/core/Engine.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

constexpr const char* DefaultSnapshot = "Snapshot";
constexpr float BlendSeconds = 0.1f;

Global<std::vector<AudioRoomZone*>> zones;

}  // namespace

void AudioRoomZone::OnStart() {
  if (!m_audioMixer || !m_audioMixer->snapshots.contains(m_snapshot)) {
    CinderLog::LogWarning("AudioMixer or Snapshot are null. The zone will be destroyed.");
    return Object().Destroy();
  }
  zones->push_back(this);
}

void AudioRoomZone::OnFrame() {
  const Ref<AudioListener> listener = AudioListener::Current();
  if (!listener) return;
  const float distance = glm::distance(listener->Object().Position(), Object().Position());
  m_weight = std::min(InverseLerp(m_minDistance, m_maxDistance, distance), m_maxWeight);
  SetMainWeight();
}

void AudioRoomZone::OnDestroy() {
  if (std::erase(*zones, this)) SetMainWeight();  // else the zone's snapshot would still be heard
}

void AudioRoomZone::SetMainWeight() const {
  float sum = 0;
  for (const AudioRoomZone* zone : *zones) {
    if (zone->m_audioMixer == m_audioMixer && zone->m_snapshot == m_snapshot) sum += zone->m_weight;
  }
  m_audioMixer->Blend({{DefaultSnapshot, std::max(1 - sum, 0.0f)}, {m_snapshot, sum}}, BlendSeconds);
}

static const Registered<AudioRoomZone> registered;

}  // namespace game
