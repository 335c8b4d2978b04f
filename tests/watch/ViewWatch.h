#pragma once
#include <algorithm>
#include <optional>

#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "game/battle/PlaceChoice.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/player/PlayerStateController.h"
#include "game/presentation/CameraInfoModel.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: one's view turns, and one's place changes, only by one's own hand or for a reason that one sees.
class ViewWatch final : public Watch {
  void Look() override {
    const Ref<IGamePlayerController> me = LivingMe();
    const float hand = MoveHand();
    if (!me || std::exchange(m_me, me) != me) return m_last.reset();
    const Pose now{me->Object().Position(), me->CameraInfo()->cameraHolder->Forward()};
    const std::optional<Pose> last = std::exchange(m_last, now);
    constexpr float LongFrame = 0.1f;  // seconds
    if (!last || Clock::FrameTime() > LongFrame) return;

    constexpr float MostPerPixel = 0.25f;  // degrees
    constexpr float Jerk = 4;              // degrees in a frame
    constexpr float Leap = 1;              // metres in a frame
    const float turned = Angle(last->view, now.view), moved = glm::distance(last->place, now.place);
    if (moved > Leap && HasJustComeBack(*me->CurrentPlayerModel())) return;  // moved to make room for another player
    if (turned > Jerk + MostPerPixel * hand && !IsLed(*me))
      Tell(0, "one's view is thrown aside by {0:F0} degrees", turned);
    if (moved > Leap) Tell(0, "one is thrown {0:F1} m", moved);
  }

  struct Pose {
    Vec3 place{0}, view{0};
  };

  // Whether the game turns the view: along a slide, or to help somebody who aims with a finger.
  static bool IsLed(const IGamePlayerController& me) {
    const auto help = me.Object().Find<IAutoAimController>();
    return me.StateController()->CurrentState() == PlayerStateController::PlayerState::Tackle ||
           (help && help->CurrentTarget() && !Input::Current().Touches().empty());
  }

  // How far the mouse and fingers have moved, in pixels. Earlier frames count a little: the view still follows them.
  float MoveHand() {
    const Input& input = Input::Current();
    m_hand = m_hand * 0.9f + glm::distance(std::exchange(m_mouse, input.MousePosition()), input.MousePosition());
    for (const Touch& touch : input.Touches()) m_hand += glm::length(touch.delta);
    return m_hand;
  }

  Ref<IGamePlayerController> m_me;
  std::optional<Pose> m_last;
  Vec2 m_mouse{0};
  float m_hand = 0;
};

}  // namespace game
