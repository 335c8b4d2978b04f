#include "engine/audio/Recording.h"

#include "engine/audio/Audio.h"
#include "engine/audio/Wav.h"
#include "engine/core/Engine.h"

namespace engine {

Recording::Recording() {
  Audio::Heard();  // begins the mixing: else the first frame would be missing
  Engine::Current().At(Phase::Send) += By(this, [this] {
    const std::span<const float> heard = Audio::Heard();
    m_samples.insert(m_samples.end(), heard.begin(), heard.end());
  });
}

std::string Recording::ToWav() const { return MakeWav(m_samples, {.rate = Audio::Rate, .channels = 2}); }

}  // namespace engine
