#include "engine/audio/AudioDevice.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>

#include "engine/core/Log.h"

namespace engine {
namespace {

constexpr int rate = 48000, channels = 2;

// Where there is no card, OpenAL and its drivers would fill the terminal with it; a server may still be there. Read
// once, at the library's first use.
void KeepLibrariesQuiet() {
  setenv("ALSOFT_LOGLEVEL", "0", 0);
  if (!std::filesystem::exists("/dev/snd")) setenv("ALSOFT_DRIVERS", "pipewire,pulse,jack", 0);
}

}  // namespace

AudioDevice::AudioDevice(Output wanted) {
  KeepLibrariesQuiet();
  Open(wanted);
  if (!m_context && wanted == Output::Card) {
    Log::Warning("No sound card: sounds run silently");
    Open(Output::Memory);
  }
  if (m_context) {
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    alGenFilters(1, &m_filter);
    alFilteri(m_filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
  } else {
    Log::Error("No sounds: OpenAL can't mix here");
  }
}

void AudioDevice::Open(Output output) {
  m_isCard = output == Output::Card;
  m_device = m_isCard ? alcOpenDevice(nullptr) : alcLoopbackOpenDeviceSOFT(nullptr);
  if (!m_device) return;
  const ALCint inMemory[] = {ALC_FORMAT_CHANNELS_SOFT,
                             ALC_STEREO_SOFT,
                             ALC_FORMAT_TYPE_SOFT,
                             ALC_FLOAT_SOFT,
                             ALC_FREQUENCY,
                             rate,
                             ALC_HRTF_SOFT,
                             ALC_FALSE,
                             0};
  m_context = alcCreateContext(m_device, m_isCard ? nullptr : inMemory);
  if (!m_context || !alcMakeContextCurrent(m_context)) {
    if (m_context) alcDestroyContext(m_context);
    alcCloseDevice(m_device);
    m_device = nullptr;
    m_context = nullptr;
  }
}

AudioDevice::~AudioDevice() {
  if (!m_context) return;
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(m_context);
  alcCloseDevice(m_device);
}

void AudioDevice::Pause(bool on) {
  if (!m_isCard || m_isPaused == on) return;
  m_isPaused = on;
  if (on) {
    alcDevicePauseSOFT(m_device);
  } else {
    alcDeviceResumeSOFT(m_device);
  }
}

void AudioDevice::Muffle(unsigned source, float all, float highs) {
  alFilterf(m_filter, AL_LOWPASS_GAIN, all);
  alFilterf(m_filter, AL_LOWPASS_GAINHF, highs);
  alSourcei(source, AL_DIRECT_FILTER, static_cast<ALint>(m_filter));
}

float AudioDevice::Mix(double seconds) {
  if (m_isCard || !m_context) return 0;
  m_unmixed += std::clamp(seconds, 0.0, 60.0) * rate;
  const int wanted = static_cast<int>(m_unmixed);
  m_unmixed -= wanted;
  double squares = 0;
  for (int left = wanted; left > 0;) {
    const int now = std::min(left, rate / 10);
    m_mixed.resize(static_cast<std::size_t>(now) * channels);
    alcRenderSamplesSOFT(m_device, m_mixed.data(), now);
    for (const float sample : m_mixed) squares += sample * sample;
    left -= now;
  }
  return wanted ? static_cast<float>(std::min(1.0, std::sqrt(squares / (wanted * channels)))) : 0;
}

}  // namespace engine
