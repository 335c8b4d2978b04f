#include "engine/assets/Record.h"
#include "engine/audio/Audio.h"
#include "game/foundation/Game.h"

namespace game {

// Delays the start of the AudioSource on the same object.
class AudioDelay : public Component {
 public:
  using Needs = Beside<AudioSource>;

  void OnStart() override { StartRoutine(PlayLater()); }

  static void Fields(auto&& field) { field(Names<&AudioDelay::m_delay>); }

 private:
  Routine PlayLater() {
    const Ref<AudioSource> source = Object().Find<AudioSource>();
    source->Stop();
    co_await seconds(m_delay);
    source->Play();
  }

  float m_delay = 0;  // seconds of game time
};

static const Registered<AudioDelay> registered;

}  // namespace game
