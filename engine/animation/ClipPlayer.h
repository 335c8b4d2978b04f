#pragma once
#include <string_view>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/core/Scene.h"

namespace engine {

// Single clips without states. Plays the enabled ones, or is stepped by hand: set an entry's time, enable it, Sample.
class ClipPlayer : public Component {
 public:
  static constexpr int Order = 1;  // behind Animator

  ClipPlayer();
  ~ClipPlayer() override;

  struct Entry {
    Ref<AnimationClip> clip;
    float time = 0;  // in lengths of the clip
    float weight = 1, speed = 1;
    bool enabled = false;
  };
  std::vector<Entry> clips;            // in stored order
  Entry* Find(std::string_view clip);  // null: none

  void Play(std::string_view clip);  // only this clip, from its start
  void Stop();
  bool IsPlaying(std::string_view clip) const;
  void Sample();  // poses the enabled clips now

  void OnAnimate() override;

  static void Fields(auto&& field) { field(Names<&ClipPlayer::clips, &ClipPlayer::Stop>); }

 private:
  struct Bound;
  std::unique_ptr<Bound> m_bound;
};

}  // namespace engine
