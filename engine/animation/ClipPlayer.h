#pragma once
#include <string_view>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

struct AnimationClip;
// Single clips without states; plays the enabled ones, or is stepped by hand
class ClipPlayer : public Component {
 public:
  struct Entry {
    Ref<AnimationClip> clip;
    float time = 0, weight = 1, speed = 1;
    bool enabled = false;
  };  // time: in lengths
  enum class Mode { StopOthers, KeepOthers };
  std::vector<Entry> clips;            // in stored order
  Entry* Find(std::string_view clip);  // null: none
  void Play(std::string_view clip, Mode = Mode::StopOthers);
  void Stop();
  bool IsPlaying(std::string_view clip) const;
  void Sample();  // poses the enabled clips now
};

}  // namespace engine
