#include "game/presentation/AnimatorEvents.h"

namespace game {
namespace {

bool Listens(const Ref<Animator>& animator) { return animator && animator->IsActiveAndEnabled(); }

}  // namespace

void PlayerAnimationEventsController::FootDustPlay(int leg) {
  FootStep.Raise(leg);
  OnMakeSound.Raise("Step");
}

void AnimatorExtentions::SetTriggerWithCheck(Ref<Animator> animator, std::string_view name) {
  if (Listens(animator)) animator->SetTrigger(name);
}

void AnimatorExtentions::SetBoolWithCheck(Ref<Animator> animator, std::string_view name, bool value) {
  if (Listens(animator)) animator->SetBool(name, value);
}

void AnimatorExtentions::SetFloatWithCheck(Ref<Animator> animator, std::string_view name, float value) {
  if (Listens(animator)) animator->SetFloat(name, value);
}

static const Registered<AnimatorStateEvent> animatorStateEvent;
static const Registered<PlayerAnimationEventsController> playerAnimationEventsController;

}  // namespace game
