#include "engine/audio/Audio.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Sounds.h"
#include "engine/audio/Voices.h"
#include "engine/audio/Wav.h"
#include "engine/core/Log.h"

namespace engine {
namespace {

std::vector<Tracked*> LoadWav(std::string_view path, std::string_view bytes) {
  const char* fault = nullptr;
  std::optional<WavData> wav = ReadWav(bytes, fault);
  if (!wav) {
    Log::Error(std::string(path) + ": " + fault);
    return {};
  }
  auto* clip = new AudioClip;
  clip->samples = std::move(wav->samples);
  clip->rate = wav->rate;
  clip->seconds = static_cast<float>(clip->samples.size()) / static_cast<float>(clip->rate);
  return {clip};
}
const AssetLoader wavLoader("wav", LoadWav);

}  // namespace

void AudioSource::OnEnable() {
  if (playOnStart) Play();
}

void AudioSource::OnDisable() { Stop(); }

void AudioSource::Play() {
  Stop();
  if (!IsActiveAndEnabled()) return;
  m_voice = Voices::Current().Start({.clip = clip,
                                     .volume = Loudness(),
                                     .pitch = pitch,
                                     .loop = loop,
                                     .follows = inWorld ? Ref(Object()) : nullptr,
                                     .nearDistance = nearDistance,
                                     .farDistance = farDistance});
}

float AudioSource::Loudness() const { return bus.empty() ? volume : volume * Sounds::Loudness(bus); }

void AudioSource::Stop() {
  if (m_voice) Voices::Current().Stop(std::exchange(m_voice, 0));
}

bool AudioSource::IsPlaying() const { return m_voice && Voices::Current().Find(m_voice); }

void AudioSource::OnLateFrame() {
  Voice* voice = m_voice ? Voices::Current().Find(m_voice) : nullptr;
  if (!voice) return;
  voice->volume = Loudness();
  voice->pitch = pitch;
  voice->loop = loop;
  voice->nearDistance = nearDistance;
  voice->farDistance = farDistance;
}

bool Audio::OpenCard() { return Voices::Current().OpenCard(); }
std::span<const float> Audio::Heard() { return Voices::Current().Heard(); }

float Audio::Loudness() {
  const std::span<const float> heard = Heard();
  if (heard.empty()) return 0;
  double squares = 0;
  for (const float sample : heard) squares += sample * sample;
  return static_cast<float>(std::min(1.0, std::sqrt(squares / static_cast<double>(heard.size()))));
}

static const Registered<AudioListener> registeredListener;
static const Registered<AudioSource> registeredSource;

}  // namespace engine
