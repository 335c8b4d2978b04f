#pragma once
#include <string>

#include "engine/assets/Record.h"
#include "engine/audio/Mixer.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Blends in a mixer's snapshot by the listener's distance. The snapshot's weight goes from 0 at m_minDistance to 1 at
// m_maxDistance, but never above m_maxWeight. For a cave, which sounds different inside, m_minDistance is the larger
// one.
class AudioRoomZone : public BaseGameObject {
 public:
  float Weight() const { return m_weight; }

  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override;

  static void Fields(auto&& field) {
    using T = AudioRoomZone;
    field(Names<&T::m_audioMixer, &T::m_snapshot, &T::m_minDistance, &T::m_maxDistance, &T::m_maxWeight>);
  }

 private:
  void SetMainWeight() const;  // blends the snapshot in by the sum of its zones' weights

  Ref<Mixer> m_audioMixer;
  std::string m_snapshot;
  float m_minDistance = 0, m_maxDistance = 0, m_maxWeight = 1;
  float m_weight = 0;
};

}  // namespace game
