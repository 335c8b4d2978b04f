#include "game/bots/TestBotAnimation.h"

#include <algorithm>
#include <array>
#include <utility>

namespace game {
namespace {

// The animator's parameters that each AnimationType sets.
constexpr std::array<std::string_view, 2> Parameters[] = {
    {},
    {"SpeedStraight"},
    {"SpeedSide"},
    {"SpeedStraight", "SpeedSide"},
    {"Hit"},
    {"HitLeft"},
    {"HitRight"},
    {"Reloading"},
    {"DieRemote"},
    {"IsShoot"},
    {"IsAim", "IsShoot"},
    {"IsGrenadeAttack", "StartGrenadeAttack"},
    {"Dash"},
    {"Jump"},
    {"Sliding"},
    {"SpeedStraight", "Sliding"},
    {"KnifeAttack"},
};

// Tries all kinds of parameters: a call for the wrong kind does nothing.
void Set(Animator& animator, std::string_view parameter) {
  animator.SetFloat(parameter, 1);
  animator.SetBool(parameter, true);
  animator.SetTrigger(parameter);
}

}  // namespace

void TestBotAnimation::OnFrame() {
  if (std::exchange(m_prevType, type) == type) return;
  m_change.Stop();
  m_change = StartRoutine(ChangeAnimationState());
}

Routine TestBotAnimation::ChangeAnimationState() {
  constexpr float Rest = 1;  // seconds
  do {
    const Ref<Animator> animator = Object().FindInChildren<Animator>();
    if (!animator) co_return;
    animator->Rebind();  // also makes a model stand up that has fallen
    co_await seconds(Rest);
    if (!animator) co_return;
    for (const std::string_view parameter : Parameters[static_cast<std::size_t>(type)])
      if (!parameter.empty()) Set(*animator, parameter);
    co_await seconds(std::max(loopTimer - Rest, 0.0f));
  } while (loopAnimaton);
}

static const Registered<TestBotAnimation> registered;

}  // namespace game
