#include "game/audio/SoundTrigger.h"

namespace game {

void SoundTriggerController::OnStart() {
  if (m_triger) m_triger->OnTriggerEntered += {this, &SoundTriggerController::OnTriggerEntered};
}

void SoundTriggerController::MakeSound(std::string_view soundType) {
  if (soundType != m_soundType) return;
  const auto found = m_triggerSounds.find(m_currentTag);
  if (found != m_triggerSounds.end()) SoundController::MakeSound(found->second);
}

static const Registered<SoundTrigger> registered;
static const Registered<SoundTriggerController> registeredController;

}  // namespace game
