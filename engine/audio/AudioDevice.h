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

  explicit AudioDevice(Output output);  // any thread may call it while no other device exists
  ~AudioDevice();
  AudioDevice(const AudioDevice&) = delete;

  bool IsOpen() const;  // false: there is no card, or it is lost for good, as when its sound server ends
  void Pause(bool on);
  // How much of a source reaches the ears: the share `all` of its low tones, and `all` times `highs` of its high ones.
  // `echoes`: whether walls give the sound back.
  void Muffle(unsigned source, float all, float highs, bool echoes);
  void SetEcho(float share);  // how much of each sound the walls give back; 0: there are no walls
  // Without a card: mixes as much sound as the frame lasted, so that sounds last as long as on a card.
  void Mix(double seconds);
  std::span<const float> Mixed() const { return m_mixed; }  // by the last Mix: left, right, left, ...

 private:
  void AddRoom();

  ALCdevice* m_device = nullptr;
  ALCcontext* m_context = nullptr;
  ALuint m_filter = 0, m_room = 0;
  bool m_hasWalls = false;  // false: no source is sent to m_room, which then costs nothing
  const bool m_isCard;
  bool m_isPaused = false;
  double m_unmixed = 0;  // the part of a sample that the last Mix left over
  std::vector<float> m_mixed;
};

}  // namespace engine
