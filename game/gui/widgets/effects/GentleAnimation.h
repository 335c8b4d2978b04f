#pragma once
#include <functional>

#include "engine/animation/ClipPlayer.h"
#include "game/foundation/Game.h"

namespace game {

// Plays the clips of the ClipPlayer beside it, also while the game stands still. Long frames slow a clip down instead
// of skipping parts of it.
class GentleAnimation : public Component {
 public:
  using Finished = std::function<void(std::string_view clip)>;
  // If there is no such clip, calls Finished at once with "". On an inactive object it does nothing and calls nobody.
  void Play(std::string_view clip, Finished = {});
  void PlayClipByIndex(int index, Finished = {});
  void Stop() { m_play = {}; }  // without calling Finished
  bool IsPlaying() const { return bool(m_play.clip); }
  void SetOnPercentPlayed(Finished, float part);  // called once, after this part of the clip

  void OnFrame() override;
  void OnDisable() override { Stop(); }

 private:
  struct Playing {
    Ref<AnimationClip> clip;
    float time = 0;  // seconds
    Finished onFinish, onPercentPlayed;
    float percent = 0;
  };
  void Play(ClipPlayer::Entry* entry, Finished);
  void Sample();

  Playing m_play;
};

}  // namespace game
