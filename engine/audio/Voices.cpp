#include "engine/audio/Voices.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>

#include "engine/audio/AudioDevice.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"

namespace engine {
namespace {

Global<Voices> voices;

// Our forward is +z, OpenAL's is -z.
void SetListener(const SceneObject& listener) {
  const Vec3 place = listener.Position(), forward = listener.Forward(), up = listener.Up();
  const float directions[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
  alListener3f(AL_POSITION, place.x, place.y, -place.z);
  alListenerfv(AL_ORIENTATION, directions);
}

void Apply(const Voice& voice, unsigned source) {
  const Vec3 place = voice.place.value_or(Vec3(0));
  alSourcei(source, AL_SOURCE_RELATIVE, !voice.place);
  alSource3f(source, AL_POSITION, place.x, place.y, -place.z);
  alSourcef(source, AL_GAIN, std::clamp(voice.volume, 0.0f, 1.0f));
  alSourcef(source, AL_PITCH, std::clamp(voice.pitch, 0.05f, 20.0f));
  alSourcei(source, AL_LOOPING, voice.loop);
}

// The loudness that is left at a distance. Twice as far is 3 dB softer: with 6, as in reality, a shot across the map
// would be lost behind the music. Towards `farDistance` the loudness falls to nothing.
float LeftAfter(float distance, const Voice& voice) {
  if (distance <= voice.nearDistance) return 1;
  if (distance >= voice.farDistance) return 0;
  const float share = (distance - voice.nearDistance) / (voice.farDistance - voice.nearDistance);
  return std::sqrt(voice.nearDistance / distance) * (1 - share * share);
}

// What becomes of a sound on its way to the ears. Far away or behind the listener it is dull: with two loudspeakers
// nobody could otherwise tell behind from ahead.
void Carry(const Voice& voice, unsigned source, AudioDevice& device) {
  constexpr float HighsFar = 0.1f, HighsBehind = 0.3f;
  // Each sound comes from a ball, not from a point: a point beside the listener would be silent in the other ear. The
  // ball's radius is the sound's distance times `Width`, but at least `MyOwnWidth` metres.
  constexpr float Width = 0.9f, MyOwnWidth = 0.8f;
  const Ref<AudioListener> listener = AudioListener::Current();
  if (!voice.place || !listener) return device.Muffle(source, 1, 1, /*echoes=*/false);
  const Vec3 way = *voice.place - listener->Object().Position();
  const float distance = std::max(glm::length(way), 0.01f), far = std::min(distance / voice.farDistance, 1.0f);
  const float behind = std::max(0.0f, -glm::dot(way, listener->Object().Forward()) / distance);
  device.Muffle(source, LeftAfter(distance, voice), std::pow(HighsFar, far) * std::pow(HighsBehind, behind),
                /*echoes=*/true);
  alSourcef(source, AL_SOURCE_RADIUS, std::max(distance * Width, MyOwnWidth));
}

}  // namespace

Voices& Voices::Current() { return *voices; }

Voices::Voices() {
  Engine::Current().At(Phase::Draw) += {this, &Voices::Update};
  Engine::Current().At(Phase::Input) += [this] {
    if (m_device) m_device->Pause(!m_hasDrawn);
    m_hasDrawn = false;
  };
}

Voices::~Voices() = default;

bool Voices::OpenCard() {
  m_playing.clear();
  m_buffers.clear();
  m_device.reset();
  auto card = std::make_unique<AudioDevice>(AudioDevice::Output::Card);
  if (card->IsOpen()) m_device = std::move(card);
  if (!m_device) Log::Warning("No sound card: sounds run silently");
  return bool(m_device);
}

std::uint32_t Voices::Start(Voice voice) {
  if (!voice.clip) return 0;
  MakeRoom();
  if (voice.follows) voice.place = voice.follows->Position();
  m_playing.push_back({++m_lastId, std::move(voice)});
  if (m_device) Sound(m_playing.back());
  return m_lastId;
}

void Voices::Sound(Playing& playing) {
  alGenSources(1, &playing.source);
  alSourcei(playing.source, AL_BUFFER, static_cast<ALint>(BufferOf(*playing.voice.clip)));
  Apply(playing.voice, playing.source);
  Carry(playing.voice, playing.source, *m_device);
  alSourcef(playing.source, AL_SEC_OFFSET, playing.seconds);
  alSourcePlay(playing.source);
}

bool Voices::HasEnded(const Playing& playing) const {
  if (!m_device) return !playing.voice.loop && playing.seconds >= playing.voice.clip->seconds;
  ALint state = 0;
  alGetSourcei(playing.source, AL_SOURCE_STATE, &state);
  return state == AL_STOPPED && m_device->IsOpen();  // a lost device stops them all
}

unsigned Voices::BufferOf(AudioClip& clip) {
  const auto known = std::ranges::find(m_buffers, Ref(clip), &Buffer::clip);
  if (known != m_buffers.end()) return known->buffer;
  unsigned buffer = 0;
  alGenBuffers(1, &buffer);
  alBufferData(buffer, AL_FORMAT_MONO16, clip.samples.data(), static_cast<ALsizei>(clip.samples.size() * 2), clip.rate);
  m_buffers.push_back({clip, buffer});
  return buffer;
}

void Voices::MakeRoom() {
  if (m_playing.size() < Most) return;
  const auto lasts = [](const Playing& playing) { return playing.voice.isMusic || playing.voice.loop; };
  const auto oldest = std::ranges::find(m_playing, false, lasts);
  End(oldest == m_playing.end() ? 0 : oldest - m_playing.begin());
}

void Voices::End(std::size_t index) {
  if (m_device) alDeleteSources(1, &m_playing[index].source);
  m_playing.erase(m_playing.begin() + static_cast<std::ptrdiff_t>(index));
}

Voice* Voices::Find(std::uint32_t id) {
  const auto found = std::ranges::find(m_playing, id, &Playing::id);
  return id && found != m_playing.end() ? &found->voice : nullptr;
}

void Voices::Stop(std::uint32_t id) {
  const auto found = std::ranges::find(m_playing, id, &Playing::id);
  if (found != m_playing.end()) End(found - m_playing.begin());
}

std::span<const float> Voices::Heard() {
  if (!m_device) {
    m_device = std::make_unique<AudioDevice>(AudioDevice::Output::Memory);
    for (Playing& playing : m_playing) Sound(playing);
  }
  return m_device->Mixed();
}

void Voices::Update() {
  m_hasDrawn = true;
  for (std::size_t i = m_playing.size(); i-- > 0;) {
    Voice& voice = m_playing[i].voice;
    const bool hasLostObject = voice.follows != Ref<SceneObject>() && !voice.follows;
    if (!voice.clip || HasEnded(m_playing[i]) || (hasLostObject && voice.loop)) {
      End(i);
      continue;
    }
    if (voice.follows) voice.place = voice.follows->Position();
    m_playing[i].seconds += Clock::RealFrameTime() * voice.pitch;
  }
  ReplaceLostCard();
  if (m_device) Mix();
}

// A sound server that restarts takes the card away. It may be slow to answer again, so a thread asks it each second.
void Voices::ReplaceLostCard() {
  using std::chrono::seconds;
  if (m_nextCard.valid() && m_nextCard.wait_for(seconds(0)) == std::future_status::ready) {
    m_device = m_nextCard.get();
    if (m_device->IsOpen()) {
      for (Playing& playing : m_playing) Sound(playing);
    }
  }
  if (!m_device || m_device->IsOpen()) return;
  m_buffers.clear();
  m_device.reset();
  m_nextCard = std::async(std::launch::async, [] {
    std::this_thread::sleep_for(seconds(1));
    return std::make_unique<AudioDevice>(AudioDevice::Output::Card);
  });
}

void Voices::Mix() {
  if (const Ref<AudioListener> listener = AudioListener::Current()) SetListener(listener->Object());
  m_device->SetEcho(echo);
  for (const auto& [id, voice, seconds, source] : m_playing) {
    Apply(voice, source);
    Carry(voice, source, *m_device);
  }
  m_device->Mix(Clock::RealFrameTime());
  DropUnusedBuffers();
}

void Voices::DropUnusedBuffers() {
  std::erase_if(m_buffers, [](const Buffer& buffer) {
    if (!buffer.clip) alDeleteBuffers(1, &buffer.buffer);
    return !buffer.clip;
  });
}

}  // namespace engine
