#include "engine/animation/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/BaseGameObject.h"

namespace game {
namespace {

// Makes the animator beside it show whether the toggle beside it is on.
class BaseToggleAnimatorController : public BaseGameObject {
 public:
  void OnCreate() override {
    Object().Find<Toggle>()->changed += {this, [this](bool on) { Animate(on); }};
  }
  // Skips the animation, so that a screen opens with its toggles at rest.
  void OnEnable() override {
    Animate(Object().Find<Toggle>()->IsOn());
    constexpr float Long = 1;
    Object().Find<Animator>()->Evaluate(Long);
  }

  static void Fields(auto&& field) {
    using T = BaseToggleAnimatorController;
    field(Names<&T::m_onBool, &T::m_playerStatesDirectly, &T::m_onStateName, &T::m_offStateName>);
  }

 protected:
  virtual void Animate(bool on) {
    const Ref<Animator> animator = Object().Find<Animator>();
    if (!m_playerStatesDirectly) return animator->SetBool(m_onBool, on);
    animator->Play(on ? m_onStateName : m_offStateName);
  }

 private:
  std::string m_onBool = "On", m_onStateName = "ToggleOn", m_offStateName = "ToggleOff";
  bool m_playerStatesDirectly = false;
};
const Registered<BaseToggleAnimatorController> registeredBase;

class ToggleAnimatorController final : public BaseToggleAnimatorController {
 private:
  void Animate(bool on) override { Object().Find<Animator>()->SetBool("On", on); }
};
const Registered<ToggleAnimatorController> registered;

}  // namespace
}  // namespace game
