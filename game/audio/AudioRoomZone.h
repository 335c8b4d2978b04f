#pragma once
#include <string>

#include "engine/assets/Record.h"
#include "engine/audio/Mixer.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// A place that sounds different: the farther the listener, the more of its snapshot is heard. For a cave, put _minDistance
// outside and _maxDistance inside.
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
  void SetMainWeight() const;  // adds up all zones with this snapshot

  Ref<Mixer> m_audioMixer;
  std::string m_snapshot;
  float m_minDistance = 0, m_maxDistance = 0, m_maxWeight = 1;
  float m_weight = 0;
};

}  // namespace game
