#pragma once
#include <map>
#include <string>

#include "engine/physics/Collider.h"
#include "game/audio/SoundController.h"

namespace game {

// On a trigger volume: tells the tag of what is inside, in every physics step.
struct SoundTrigger : Component, TriggerStay {
  Event<const std::string&> OnTriggerEntered;

  void OnTriggerStay(Collider& other) override { OnTriggerEntered.Raise(other.Object().tag); }
};

// One type of sound that depends on what was touched last: steps on wood, steps in water.
class SoundTriggerController : public SoundController {
 public:
  void MakeSound(std::string_view soundType) override;  // does nothing for types other than m_soundType

  void OnStart() override;

  static void Fields(auto&& field) {
    using T = SoundTriggerController;
    SoundController::Fields(field);
    field(Names<&T::m_soundType, &T::m_triggerSounds, &T::m_triger>);
  }

 private:
  void OnTriggerEntered(const std::string& tag) { m_currentTag = tag; }

  std::string m_soundType;
  std::map<std::string, std::string> m_triggerSounds;  // for each tag: which sound type to make
  Ref<SoundTrigger> m_triger;
  std::string m_currentTag;
};

}  // namespace game
