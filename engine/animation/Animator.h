#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/AnimatorController.h"
#include "engine/core/Scene.h"

namespace engine {

class AnimatorPose;
class AnimatorRun;
struct AnimatorNotice;
enum class ParameterKind : std::uint8_t;

// The hash of a state's name without its machine. Never stored or sent.
int NameHash(std::string_view name);

struct StateInfo {
  int nameHash = 0;
  float length = 0;  // seconds
  float time = 0;    // in lengths of the clip; runs on past 1
  bool loops = false;
};

// Is told when the animator on the same object enters or leaves one of `states`, which are names of states and
// machines. Exits come before enters. Both come only after all layers are posed, so a handler may even change or end
// the animator.
class StateBehaviour : public Component {
 public:
  std::vector<std::string> states;

  static void Fields(auto&& field) { field(Names<&StateBehaviour::states>); }
  virtual void OnStateEnter(const StateInfo&) {}
  virtual void OnStateExit(const StateInfo&) {}
};

// Plays a controller's states on its object and all below it, drawn or not. Everything that any clip of the controller
// moves is written in every frame, so code can't keep a value there.
class Animator : public Component {
 public:
  Animator();
  ~Animator() override;

  // Whether clips also move the whole object. If there is a CharacterController on it or above it, that one moves
  // instead.
  bool rootMotion = false;
  bool reportMissing = true;  // one error line for each parameter, state, object or method that is missing
  float speed = 1;

  // If the new controller has the same states as the present one, these go on, with their times and parameters. So it
  // is with a base and its overrides. Any other controller starts anew.
  void SetController(Ref<AnimatorController> controller);
  Ref<AnimatorController> Controller() const { return m_controller; }

  // A write to a parameter of another kind does nothing.
  void SetTrigger(std::string_view name);  // stays set until a transition uses it
  void SetBool(std::string_view name, bool value);
  void SetInt(std::string_view name, int value);
  void SetFloat(std::string_view name, float value);
  // Goes 1 − e^(−dt ÷ dampTime) of the way to `target`.
  void SetFloat(std::string_view name, float target, float dampTime, float dt);
  float GetFloat(std::string_view name) const;
  bool HasParameter(std::string_view name) const;

  StateInfo State(int layer = 0) const;
  bool InTransition(int layer = 0) const;
  bool HasState(std::string_view state, int layer = 0) const;
  void Play(std::string_view state, int layer = 0, float time = 0);  // restarts the state if the layer is already in it
  std::optional<float> ClipLength(std::string_view clip) const;      // by the clip's name: "open"

  // Lets `dt` pass and poses at once, not with the next frame. After SetTrigger, Evaluate(0) enters the new state
  // before this frame is drawn.
  void Evaluate(float dt);
  // Starts as new: first states, declared parameters, resting pose. Also looks for the animated objects again.
  void Rebind();

  void OnEnable() override;
  void OnAnimate() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    field(Names<&Animator::m_controller>, &Animator::Rebind);
    field(Names<&Animator::rootMotion, &Animator::reportMissing, &Animator::speed, &Animator::SetTrigger,
                &Animator::Rebind>);
  }

 private:
  AnimatorRun* Run() const;  // null: no controller
  void Bind();
  int Find(std::string_view parameter) const;
  bool HasLayer(int layer) const;
  void Write(std::string_view parameter, ParameterKind kind, float value);
  void DeliverNotices();
  void Deliver(const AnimatorNotice& notice);
  void MoveRoot(Vec3 by, float degrees);
  void ReportOnce(std::string what) const;

  Ref<AnimatorController> m_controller;
  mutable std::unique_ptr<AnimatorRun> m_run;  // made when first asked for
  std::unique_ptr<AnimatorPose> m_pose;        // none while inactive
  mutable std::vector<AnimatorNotice> m_notices;
  bool m_isDelivering = false;
  mutable std::set<std::string> m_reported;
};

}  // namespace engine
