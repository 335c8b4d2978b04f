#pragma once
#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <vector>

namespace engine {

// Where voices are mixed: a sound card, or memory.
class AudioDevice {
 public:
  enum class Output { Memory, Card };

  explicit AudioDevice(Output wanted);  // without a card: memory, with a warning
  ~AudioDevice();
  AudioDevice(const AudioDevice&) = delete;

  bool IsOpen() const { return m_context; }
  void Pause(bool on);
  // In memory as much as the frame lasted, so that a sound ends when it would. Returns how loud that was.
  float Mix(double seconds);

 private:
  void Open(Output output);

  ALCdevice* m_device = nullptr;
  ALCcontext* m_context = nullptr;
  bool m_isCard = false, m_isPaused = false;
  double m_unmixed = 0;  // samples, below 1
  std::vector<float> m_mixed;
};

}  // namespace engine
