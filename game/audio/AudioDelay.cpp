#include "game/audio/AudioDelay.h"

namespace game {

Routine AudioDelay::PlayLater() {
  const Ref<AudioSource> source = Object().Find<AudioSource>();
  source->Stop();
  co_await seconds(m_delay);
  source->Play();
}

static const Registered<AudioDelay> registered;

}  // namespace game
