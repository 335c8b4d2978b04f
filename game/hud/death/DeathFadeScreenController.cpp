#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "game/hud/IBattleWidget.h"
#include "game/player/IGamePlayerController.h"

namespace game {
namespace {

// Darkens the screen until the camera has left the dead player's falling body.
class DeathFadeScreenController final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    localPlayer.PlayerWasKilled += {this, [this] { Fade(0); }};
  }
  void Fade(float fadeInTime) {
    m_fading.Stop();
    m_fading = StartRoutine(GoDark(fadeInTime));
  }
  static void Fields(auto&& field) { field(Names<&DeathFadeScreenController::m_fadeOutTime>); }

 private:
  Routine GoDark(float fadeInTime) {
    co_await FadeAlpha(0, 1, fadeInTime);
    co_await FadeAlpha(1, 0, m_fadeOutTime);
  }
  Routine FadeAlpha(float from, float to, float length) {
    const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
    for (float time = 0; time < length; time += Clock::FrameTime()) {
      group->SetAlpha(Lerp(from, to, time / length));
      co_await nextFrame();
    }
    group->SetAlpha(to);
  }

  float m_fadeOutTime = 0.25f;  // seconds
  RoutineHandle m_fading;
};
const Registered<DeathFadeScreenController> registered;

}  // namespace
}  // namespace game
