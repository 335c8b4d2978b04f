#pragma once
#include <functional>
#include <string_view>

#include "game/gui/widgets/Pool.h"

namespace game {

// Clips of a view at 30 pictures a second, also while the game stands still. The first opens it, the second closes it.
class GentleAnimation : public Component, public IPoolable {
 public:
  using Finished = std::function<void(std::string_view clip)>;
  void Play(std::string_view clip, Finished = {});  // no such clip: finished at once, with ""
  void PlayClipByIndex(int index, Finished = {});
  void Stop();                                     // and calls nobody
  void SetOnPercentPlayed(Finished, float share);  // once

  void OnFrame() override;
  void OnSpawn() override {}
  void OnUnspawn() override { m_play = {}; }
  void OnDestroy() override { m_play = {}; }

 private:
  struct Playing {
    int clip = -1, frame = 0, frames = 0;
    float nextIn = 0;
    Finished onFinish, onPercentPlayed;
    float percent = 0;
  };
  void Advance();
  void SampleAnimFrame();

  Playing m_play;
};

}  // namespace game
