#pragma once
#include <functional>
#include <string_view>
#include "engine/core/Scene.h"
#include "game/gui/Pool.h"

namespace engine {
struct Sprite;
}

namespace game {

// Clips of a view at 30 pictures a second. The first opens it, the second closes it.
class GentleAnimation : public Component, public IPoolable {
 public:
  using Finished = std::function<void(std::string_view clip)>;
  void Play(std::string_view clip, Finished = {});
  void PlayClipByIndex(int index, Finished = {});
  void Stop();
  void SetOnPercentPlayed(Finished, float share);
  void OnSpawn() override;
  void OnUnspawn() override;
};

struct IconVerticalAnimator : Component {  // an icon that comes from below and goes up
  void AnimateUp();
  void AnimateDown();
};

class SmoothNumberView : public Component {  // a number that counts up to its value
 public:
  void SetNumber(int target, bool forceFromZero = false);
  void SetNumber(int target, std::function<void()> onComplete);
  void Complete();
  bool Completed() const;
};

struct FlyingIcon : Component {
  void Fly(Ref<Sprite>, Vec3 from, Vec3 to, std::function<void()> onComplete);
};

struct LoadText : Component {  // a text with dots that come and go
  void SetAdditionalLoadingText(std::string_view);
};

}  // namespace game
