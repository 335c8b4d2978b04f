#pragma once
#include "engine/assets/Asset.h"
#include "engine/core/Scene.h"

namespace engine {

struct AudioClip : Asset {
  float Seconds() const;
};                                    // .wav
struct AudioListener : Component {};  // who hears: the one enabled last
class AudioSource : public Component {
 public:
  Ref<AudioClip> clip;
  float volume = 1, pitch = 1;
  bool loop = false, playOnStart = true;
  bool inWorld = true;
  float nearDistance = 2, farDistance = 40;  // full volume up to near, silent from far on
  void Play();
  void Stop();
  bool IsPlaying() const;
};
struct Audio {
  static float Loudness();
};  // 0..1, of what the last frame added; 0 where a sound card plays it

}  // namespace engine
