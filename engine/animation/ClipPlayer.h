#pragma once
#include <string_view>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/core/Scene.h"

namespace engine {

// Plays single clips, without a controller and its states: all entries that are enabled. To show one moment of a clip
// instead, set its entry's time, enable the entry, call Sample, and disable it again.
class ClipPlayer : public Component {
 public:
  static constexpr int Order = 1;  // after Animator

  ClipPlayer();
  ~ClipPlayer() override;

  struct Entry {
    Ref<AnimationClip> clip;
    float time = 0;  // in lengths of the clip
    float weight = 1, speed = 1;
    bool enabled = false;
  };
  std::vector<Entry> clips;            // in the order of the document
  Entry* Find(std::string_view clip);  // null: the player has no such clip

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
