/*
 * Turns a controller into movement of one object: an AnimatorRun keeps states, times and
 * parameters, and an AnimatorPose writes the result to the animated objects. The run is made on
 * first demand but the pose by Bind, so parameters can be written before the animator is enabled.
 * Evaluate advances the run, shows the pose, moves the root and then delivers what has gathered in
 * m_notices. Handlers thus come last and may call back into this class.
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/animator/AnimatorPose.h"
#include "engine/animation/animator/AnimatorRun.h"
#include "engine/core/Engine.h"
#include "engine/core/Guard.h"
#include "engine/core/Log.h"
#include "engine/physics/CharacterController.h"

namespace engine {

int NameHash(std::string_view name) {
  std::uint32_t hash = 2166136261u;  // FNV-1a
  // Without the cast, a negative char would be sign-extended and change the upper 24 bits of the
  // hash too. The product wraps modulo 2^32.
  for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
  return static_cast<int>(hash);
}

Animator::Animator() = default;
Animator::~Animator() = default;

// Const, because mere questions such as HasParameter may be the first to need the run; hence the
// mutable members. It gets m_notices so that entering the first states is told as well.
AnimatorRun* Animator::Run() const {
  if (!m_run && m_controller && m_controller->graph) m_run = std::make_unique<AnimatorRun>(*m_controller, m_notices);
  return m_run.get();
}

// Keeps a run that already exists, with the parameters written to it. Since a pose is made only
// after Run() succeeded, m_pose implies m_run, which Evaluate relies on.
void Animator::Bind() {
  if (!Run()) return;
  std::vector<std::string> missing;
  m_pose = std::make_unique<AnimatorPose>(Object(), *m_controller, missing);
  for (const std::string& part : missing) ReportOnce("nothing to animate at " + part);
}

void Animator::OnEnable() { Bind(); }

// Rest puts the animated objects back before the pose is dropped. Notices not yet delivered are
// lost, so switching off tells no exits.
void Animator::OnDisable() {
  if (m_pose) m_pose->Rest();
  m_pose.reset();
  m_run.reset();
  m_notices.clear();
}

void Animator::SetController(Ref<AnimatorController> controller) {
  // A base and its overrides share one graph object, so comparing addresses is enough. A null
  // controller, or no run yet, counts as different and leads to Rebind.
  const bool hasSameGraph = m_run && controller && controller->graph.get() == &m_run->Graph();
  m_controller = controller;
  if (!hasSameGraph) return Rebind();
  m_run->UseClips(*controller);
  std::vector<std::string> missing;
  if (m_pose) m_pose->UseClips(Object(), *controller, missing);
  for (const std::string& part : missing) ReportOnce("nothing to animate at " + part);
}

void Animator::Rebind() {
  if (!IsActiveAndEnabled()) {
    m_run.reset();
    m_notices.clear();
    return;
  }
  // Exits are queued before Bind makes the new run, whose enters then follow them in m_notices.
  // The next Evaluate delivers both.
  if (m_run) m_run->LeaveAll(m_notices);
  if (m_pose) m_pose->Rest();
  m_run.reset();
  m_pose.reset();
  Bind();
}

int Animator::Find(std::string_view parameter) const {
  if (!Run()) return -1;
  const int index = m_run->Graph().Find(parameter);
  if (index < 0) ReportOnce("no parameter " + std::string(parameter));
  return index;
}

// Parameters of each kind travel as floats: a bool as 0 or 1, an int exactly up to 16777216 in
// magnitude. A value that isn't finite is logged at each attempt, not just once.
void Animator::Write(std::string_view name, ParameterKind kind, float value) {
  if (!std::isfinite(value))
    return Log::Error("Animator of " + Object().name + ": " + std::string(name) + " isn't finite");
  const int parameter = Find(name);
  if (parameter < 0 || m_run->Graph().parameters[parameter].kind != kind) return;
  m_run->Write(parameter, value);
}

void Animator::SetTrigger(std::string_view name) { Write(name, ParameterKind::Trigger, 1); }
void Animator::SetBool(std::string_view name, bool value) { Write(name, ParameterKind::Bool, value); }
void Animator::SetInt(std::string_view name, int value) { Write(name, ParameterKind::Int, static_cast<float>(value)); }
void Animator::SetFloat(std::string_view name, float value) { Write(name, ParameterKind::Float, value); }

void Animator::SetFloat(std::string_view name, float target, float dampTime, float dt) {
  // Written this way round, the test also sends a NaN dampTime to the plain write. The exponential
  // below makes the result independent of the frame rate: two steps of dt / 2 go as far as one of
  // dt.
  if (!(dampTime > 0)) return SetFloat(name, target);
  const float now = GetFloat(name);
  SetFloat(name, now + (target - now) * (1 - std::exp(-dt / dampTime)));
}

float Animator::GetFloat(std::string_view name) const {
  const int parameter = Find(name);
  return parameter < 0 ? 0 : m_run->Read(parameter);
}

bool Animator::HasParameter(std::string_view name) const { return Run() && m_run->Graph().Find(name) >= 0; }

bool Animator::HasLayer(int layer) const {
  return Run() && layer >= 0 && layer < static_cast<int>(m_run->Layers().size());
}

StateInfo Animator::State(int layer) const { return HasLayer(layer) ? m_run->Info(layer) : StateInfo(); }
bool Animator::InTransition(int layer) const { return HasLayer(layer) && m_run->Layers()[layer].blended < 1; }

bool Animator::HasState(std::string_view state, int layer) const {
  return HasLayer(layer) && m_run->Graph().layers[layer].Find(state) >= 0;
}

void Animator::Play(std::string_view state, int layer, float time) {
  // Without a controller this stays quiet; the error below is for a controller that lacks the
  // state or the layer.
  if (!Run()) return;
  if (!HasState(state, layer)) return ReportOnce("no state " + std::string(state));
  m_run->Enter(layer, m_run->Graph().layers[layer].Find(state), 0, time, m_notices);
}

std::optional<float> Animator::ClipLength(std::string_view name) const {
  if (!m_controller) return {};
  // Searches the clips after `exchange`, so an override answers to the names of its own clips. The
  // first match wins.
  for (const Ref<AnimationClip>& clip : m_controller->used) {
    if (clip && clip->name == name) return clip->length;
  }
  return {};
}

void Animator::OnAnimate() { Evaluate(Clock::FrameTime()); }

void Animator::Evaluate(float dt) {
  if (!IsActiveAndEnabled() || !std::isfinite(dt)) return;
  if (m_pose) {
    const RootMotion motion = m_run->Advance(dt * speed, m_notices);
    m_pose->Show(*m_run);
    if (rootMotion) MoveRoot(motion.by, motion.degrees);
  }
  // Outside the block above, because Rebind to no controller leaves exits to tell but no pose.
  DeliverNotices();
}

// The step is turned by the rotation from before this frame's turn. AngleAxis stands on the right,
// so the turn is about the moved object's own y axis.
void Animator::MoveRoot(Vec3 by, float degrees) {
  const Ref<CharacterController> walker = Object().FindInParents<CharacterController>();
  SceneObject& moved = walker ? walker->Object() : Object();
  by = moved.Rotation() * by;
  if (walker) {
    walker->Move(by);
  } else {
    moved.SetPosition(moved.Position() + by);
  }
  moved.SetRotation(moved.Rotation() * AngleAxis(degrees, {0, 1, 0}));
}

// A handler may evaluate, change or end this animator. Notices that a handler causes come after the present ones.
void Animator::DeliverNotices() {
  // An Evaluate from inside a handler ends here; its notices are picked up by the outer loop,
  // which asks for the size anew each time.
  if (m_isDelivering) return;
  m_isDelivering = true;
  const Ref<Animator> self = this;
  for (std::size_t next = 0; self && next < m_notices.size(); ++next) {
    // A copy, since a handler may make the vector grow or clear it while this notice is in use.
    const AnimatorNotice notice = m_notices[next];
    Guarded(*this, notice.name, [&] { Deliver(notice); });
  }
  m_notices.clear();
  m_isDelivering = false;
}

void Animator::Deliver(const AnimatorNotice& notice) {
  if (notice.kind == AnimatorNotice::Kind::Call) {
    if (Object().Call(notice.name, notice.argument) == 0) ReportOnce("nobody takes the clip's call " + notice.name);
    return;
  }
  for (const Ref<StateBehaviour>& behaviour : Object().FindAll<StateBehaviour>()) {
    // An earlier behaviour's handler may have destroyed this one, so the reference is checked at
    // its turn.
    if (!behaviour || std::ranges::find(behaviour->states, notice.name) == behaviour->states.end()) continue;
    if (notice.kind == AnimatorNotice::Kind::Enter) {
      behaviour->OnStateEnter(notice.info);
    } else {
      behaviour->OnStateExit(notice.info);
    }
  }
}

void Animator::ReportOnce(std::string what) const {
  // While reportMissing is off nothing is remembered, so switching it on later still reports.
  if (reportMissing && m_reported.insert(what).second) Log::Error("Animator of " + Object().name + ": " + what);
}

static const Registered<Animator> registered;

}  // namespace engine
