#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

// Music: plays the clips of one of the board's lists in turn, again and again. From list to list it fades out first.
class PlaylistPlayer : public Component {
 public:
  std::string startPlaylist;

  bool IsReady() const;
  // "" means startPlaylist. A list that plays already goes on. Before the sounds are ready it waits for them.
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
  std::span<const std::string> Clips() const;  // of the list that is wanted

  std::string m_playlist;  // "": none wanted
  std::size_t m_next = 0;
  std::uint32_t m_voice = 0;
  std::string m_playing;  // the list of the clip that plays
  float m_loudness = 1;
};

}  // namespace engine
