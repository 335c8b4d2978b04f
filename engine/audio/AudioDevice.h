#pragma once
#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include <span>
#include <vector>

namespace engine {

// Where voices are mixed: a sound card, or memory.
class AudioDevice {
 public:
  enum class Output { Memory, Card };

  explicit AudioDevice(Output output);
  ~AudioDevice();
  AudioDevice(const AudioDevice&) = delete;

  bool IsOpen() const { return m_context; }  // false: there is no card
  void Pause(bool on);
  // How much of a source reaches the ears, 0..1: of `all` of it, and of its `highs`. Only sounds that have a place
  // echo.
  void Muffle(unsigned source, float all, float highs, bool echoes);
  void SetEcho(float share);  // what walls give back; 0: there are none
  // Without a card: mixes as much sound as the frame lasted, so that sounds end when they would.
  void Mix(double seconds);
  std::span<const float> Mixed() const { return m_mixed; }  // by the last Mix: left, right, left, ...

 private:
  void AddRoom();

  ALCdevice* m_device = nullptr;
  ALCcontext* m_context = nullptr;
  ALuint m_filter = 0, m_room = 0;
  bool m_hasWalls = false;  // else no source goes to the room, which then costs nothing
  const bool m_isCard;
  bool m_isPaused = false;
  double m_unmixed = 0;  // what the last Mix left over: less than one sample
  std::vector<float> m_mixed;
};

}  // namespace engine
