#include "engine/audio/PlaylistPlayer.h"

#include <utility>

#include "engine/audio/Sounds.h"
#include "engine/audio/Voices.h"
#include "engine/core/Engine.h"

namespace engine {

bool PlaylistPlayer::IsReady() const { return IsActiveAndEnabled() && Sounds::AreReady(); }

void PlaylistPlayer::Play(std::string_view playlist) {
  if (playlist.empty()) playlist = startPlaylist;
  if (playlist == m_playlist) return;
  m_playlist = playlist;
  m_next = m_begun[m_playlist]++;
  // Reads all clips now, behind the loading screen: later each would hold up the battle for a frame.
  for (const std::string& clip : Clips()) Resources::Load<AudioClip>(clip);
}

void PlaylistPlayer::Stop() {
  StopClip();
  m_playlist.clear();
}

void PlaylistPlayer::StopClip() {
  if (m_voice) Voices::Current().Stop(std::exchange(m_voice, 0));
}

void PlaylistPlayer::OnStart() {
  if (m_playlist.empty()) Play();
}

void PlaylistPlayer::OnDisable() { StopClip(); }

// The previous list fades out: cut off in the middle of a bar it would startle.
void PlaylistPlayer::OnLateFrame() {
  constexpr float FadeSeconds = 0.8f;
  if (!IsReady()) return;
  m_loudness = m_playing == m_playlist ? 1 : m_loudness - Clock::RealFrameTime() / FadeSeconds;
  Voice* voice = Voices::Current().Find(m_voice);
  if (voice && m_loudness > 0) {
    voice->volume = m_loudness * Sounds::Board()->MusicLoudness();
  } else {
    StopClip();
    PlayNext();
  }
}

void PlaylistPlayer::PlayNext() {
  m_playing = m_playlist;
  const std::span<const std::string> clips = Clips();
  if (clips.empty()) return;
  m_next %= clips.size();
  m_voice = Voices::Current().Start({.clip = Resources::Load<AudioClip>(clips[m_next++]),
                                     .volume = Sounds::Board()->MusicLoudness(),
                                     .loop = clips.size() == 1,  // a single clip goes on without a gap
                                     .isMusic = true});
}

std::span<const std::string> PlaylistPlayer::Clips() const {
  const Ref<SoundBoard> board = Sounds::Board();
  if (!board) return {};
  const auto list = board->playlists.find(m_playlist);
  return list == board->playlists.end() ? std::span<const std::string>() : list->second;
}

static const Registered<PlaylistPlayer> registered;

}  // namespace engine
