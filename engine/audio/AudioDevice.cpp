#include "engine/audio/AudioDevice.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <mutex>

#include "engine/audio/Audio.h"
#include "engine/core/Files.h"

namespace engine {
namespace {

constexpr int channels = 2;

// OpenAL reads these settings once, at its first use. Up to version 1.19 it needs allow-moves: else the system can't
// move sounds to headphones that are plugged in, and the game stays silent when they are unplugged. On a machine
// without a card OpenAL would fill the terminal with complaints, so there it tries only sound servers.
void PrepareLibrary() {
  const std::filesystem::path settings = Folders::Data() / "openal.conf";
  if (WriteFile(settings, "[pulse]\nallow-moves = true\n")) setenv("ALSOFT_CONF", settings.c_str(), 0);
  setenv("ALSOFT_LOGLEVEL", "0", 0);
  if (!std::filesystem::exists("/dev/snd")) setenv("ALSOFT_DRIVERS", "pipewire,pulse,jack", 0);
}

}  // namespace

AudioDevice::AudioDevice(Output output) : m_isCard(output == Output::Card) {
  static std::once_flag isPrepared;
  std::call_once(isPrepared, PrepareLibrary);
  m_device = m_isCard ? alcOpenDevice(nullptr) : alcLoopbackOpenDeviceSOFT(nullptr);
  if (!m_device) return;
  const ALCint inMemory[] = {ALC_FORMAT_CHANNELS_SOFT,
                             ALC_STEREO_SOFT,
                             ALC_FORMAT_TYPE_SOFT,
                             ALC_FLOAT_SOFT,
                             ALC_FREQUENCY,
                             Audio::Rate,
                             ALC_HRTF_SOFT,
                             ALC_FALSE,
                             0};
  const ALCint onCard[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};  // softens peaks instead of cutting them off
  m_context = alcCreateContext(m_device, m_isCard ? onCard : inMemory);
  if (!m_context || !alcMakeContextCurrent(m_context)) {
    if (m_context) alcDestroyContext(m_context);
    alcCloseDevice(m_device);
    m_context = nullptr;
    return;
  }
  constexpr float Headroom = 0.8f;  // below 1: leaves room for many sounds at once
  alListenerf(AL_GAIN, Headroom);
  alDistanceModel(AL_NONE);  // Muffle makes distant sounds softer
  alGenFilters(1, &m_filter);
  alFilteri(m_filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
  AddRoom();
}

AudioDevice::~AudioDevice() {
  if (!m_context) return;
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(m_context);
  alcCloseDevice(m_device);
}

bool AudioDevice::IsOpen() const {
  ALCint isConnected = 0;
  if (m_context) alcGetIntegerv(m_device, ALC_CONNECTED, 1, &isConnected);
  return isConnected;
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

// The echo of a vault or a hall: a second passes until it is silent.
void AudioDevice::AddRoom() {
  ALuint walls = 0;
  alGenEffects(1, &walls);
  alEffecti(walls, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
  alEffectf(walls, AL_REVERB_DECAY_TIME, 1.1f);
  alEffectf(walls, AL_REVERB_GAIN, 1);
  alEffectf(walls, AL_REVERB_LATE_REVERB_GAIN, 2.5f);
  alGenAuxiliaryEffectSlots(1, &m_room);
  alAuxiliaryEffectSloti(m_room, AL_EFFECTSLOT_EFFECT, static_cast<ALint>(walls));
  alDeleteEffects(1, &walls);  // the slot has its own copy
  SetEcho(0);
}

void AudioDevice::SetEcho(float share) {
  m_hasWalls = share > 0;
  alAuxiliaryEffectSlotf(m_room, AL_EFFECTSLOT_GAIN, std::clamp(share, 0.0f, 1.0f));
}

void AudioDevice::Muffle(unsigned source, float all, float highs, bool echoes) {
  alFilterf(m_filter, AL_LOWPASS_GAIN, all);
  alFilterf(m_filter, AL_LOWPASS_GAINHF, highs);
  alSourcei(source, AL_DIRECT_FILTER, static_cast<ALint>(m_filter));
  alSource3i(source, AL_AUXILIARY_SEND_FILTER, echoes && m_hasWalls ? static_cast<ALint>(m_room) : AL_EFFECTSLOT_NULL,
             0, static_cast<ALint>(m_filter));
}

void AudioDevice::Mix(double seconds) {
  if (m_isCard) return;
  m_unmixed += std::clamp(seconds, 0.0, 60.0) * Audio::Rate;
  const int wanted = static_cast<int>(m_unmixed);
  m_unmixed -= wanted;
  m_mixed.resize(static_cast<std::size_t>(wanted) * channels);
  alcRenderSamplesSOFT(m_device, m_mixed.data(), wanted);
}

}  // namespace engine
