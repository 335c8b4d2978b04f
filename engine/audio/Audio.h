#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/LastEnabled.h"

namespace engine {

struct AudioClip : Asset {  // .wav
  std::vector<std::int16_t> samples;
  int rate = 44100;  // samples a second
  float seconds = 0;
};

// The player's ears, at this object's place and turned as it is.
class AudioListener : public LastEnabled<AudioListener> {};

// Plays one clip from its object. Its fields may change while it plays.
class AudioSource : public Component {
 public:
  Ref<AudioClip> clip;
  float volume = 1, pitch = 1;
  bool loop = false;
  bool playOnStart = true;                   // plays whenever the component is enabled
  bool inWorld = true;                       // false: heard the same everywhere
  float nearDistance = 2, farDistance = 40;  // full volume up to near, silent from far on
  std::string bus;                           // a bus of the sound board; "": only `volume` counts

  void Play();  // from the beginning
  void Stop();
  bool IsPlaying() const;

  void OnEnable() override;
  void OnLateFrame() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    using Self = AudioSource;
    field(Names<&Self::clip, &Self::volume, &Self::pitch, &Self::loop, &Self::playOnStart, &Self::inWorld,
                &Self::nearDistance, &Self::farDistance, &Self::bus, &Self::Play, &Self::Stop>);
  }

 private:
  float Loudness() const;

  std::uint32_t m_voice = 0;
};

struct Audio {
  static constexpr int Rate = 48000;  // samples a second in Heard()

  // From now on sounds go to the sound card; call it before the first scene. Without a card, and before this call,
  // nothing is heard, but sounds last as long as with one. False: there is no card.
  static bool OpenCard();
  // The samples of the last frame: left, right, left, ... Sounds are mixed from the first call on, unless a sound card
  // plays them.
  static std::span<const float> Heard();
  static float Loudness();  // of the last frame, 0..1
};

}  // namespace engine
