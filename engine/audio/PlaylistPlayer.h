#pragma once
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

// Plays the clips of one of the sound board's playlists in turn, again and again. A list fades out before the next.
class PlaylistPlayer : public Component {
 public:
  std::string startPlaylist;

  bool IsReady() const;
  // "" means startPlaylist. A list that is playing goes on; another one begins once the sounds are ready.
  void Play(std::string_view playlist = {});
  void Stop();

  void OnStart() override;
  void OnLateFrame() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    field(Names<&PlaylistPlayer::startPlaylist, &PlaylistPlayer::Play, &PlaylistPlayer::Stop>);
  }

 private:
  void StopClip();
  void PlayNext();
  std::span<const std::string> Clips() const;  // of m_playlist

  std::string m_playlist;  // "": none wanted
  std::size_t m_next = 0;
  std::map<std::string, std::size_t> m_begun;  // how often each list has begun; each time another clip is the first
  std::uint32_t m_voice = 0;
  std::string m_playing;  // the list of the clip that plays
  float m_loudness = 1;
};

}  // namespace engine
