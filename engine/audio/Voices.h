#pragma once
#include <cstdint>
#include <future>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/audio/Audio.h"

namespace engine {

class AudioDevice;

// A sound that is being played. Changes are heard from the next frame on.
struct Voice {
  Ref<AudioClip> clip;
  float volume = 1, pitch = 1;
  bool loop = false, isMusic = false;  // when there are too many voices, these end last
  // Where the sound is; none: it is heard the same everywhere. If `follows` is set, `place` is where that object is.
  // Once the object is destroyed, the sound stays where it is, or ends if it loops.
  std::optional<Vec3> place = {};
  Ref<SceneObject> follows = {};
  float nearDistance = 2, farDistance = 40;
};

class Voices {
 public:
  static constexpr std::size_t Most = 64;

  static Voices& Current();
  Voices();
  ~Voices();

  bool OpenCard();
  std::uint32_t Start(Voice voice);  // 0: nothing to play
  Voice* Find(std::uint32_t id);     // null: it has ended
  void Stop(std::uint32_t id);
  std::span<const float> Heard();  // the last frame's samples; they are mixed from the first call on

  float echo = 0;  // 0..1: how much the walls give back of each sound that has a place

 private:
  struct Playing {
    std::uint32_t id;
    Voice voice;
    float seconds = 0;    // how much of the clip has been played
    unsigned source = 0;  // the sound's number in OpenAL
  };
  struct Buffer {
    Ref<AudioClip> clip;
    unsigned buffer;
  };

  void Sound(Playing&);
  bool HasEnded(const Playing&) const;
  unsigned BufferOf(AudioClip& clip);
  void MakeRoom();
  void End(std::size_t index);
  void Update();
  void ReplaceLostCard();
  void Mix();
  void DropUnusedBuffers();

  std::unique_ptr<AudioDevice> m_device;                 // none: no card is open, and Heard was never called
  std::future<std::unique_ptr<AudioDevice>> m_nextCard;  // is being opened, since the last one was lost
  std::vector<Playing> m_playing;                        // oldest first
  std::vector<Buffer> m_buffers;
  std::uint32_t m_lastId = 0;
  bool m_hasDrawn = true;  // whether a frame was drawn since the last Input phase; if not, the engine is paused
};

}  // namespace engine
