#include "game/presentation/IKAimController.h"

#include <cmath>

#include "engine/animation/AimSolver.h"
#include "engine/core/Engine.h"

namespace game {
namespace {

constexpr Vec3 Up{0, 1, 0};
constexpr float FarAway = 10;
constexpr float Haste = 6;   // degrees per second that the body turns for each degree that remains, at a `speed` of 1
constexpr float Facing = 8;  // degrees: a turning body stops this near to where the head looks

Vec3 Direction(float horizontal, float vertical) { return FromEuler({-vertical, horizontal, 0}) * Vec3(0, 0, 1); }

}  // namespace

AimSolver& IKAimController::Solver() const { return *Object().Find<AimSolver>(); }

void IKAimController::OnCreate() {
  if (!m_root) m_root = Object().Root();
  m_radius = glm::distance(m_head->Position(), Solver().Target());
  // Until somebody sets the target, it stays ahead of the character, and moves along.
  Solver().restTarget = Solver().Object().ToLocal(m_forwardTarget->Position());
}

void IKAimController::OnDisable() {
  m_targetChanging = m_weightChanging = m_returnCamera = m_bodyCentering = m_rotateSmoothBody = {};
  StopRoutines();
}

Vec2 IKAimController::LookDirection() const {
  const Vec3 look = Solver().Target() - m_head->Position(), level = ProjectOnPlane(look, Up);
  const float yaw = SignedAngle({0, 0, 1}, level, Up), pitch = Angle(level, look);
  return {yaw < 0 ? yaw + 360 : yaw, look.y < 0 ? -pitch : pitch};
}

Vec3 IKAimController::Clamped(Vec3 point) const {
  const Vec3 head = m_head->Position();
  Vec3 place = head + Normalized(point - head) * m_radius;
  const float angle = Angle(place - head, m_root->Forward());
  if (angle > m_maxAngle) place = Lerp(m_forwardTarget->Position(), place, m_maxAngle / angle);
  return head + Normalized(place - head) * m_radius;
}

void IKAimController::SetTarget(Vec3 point) {
  if (!Locked) Solver().SetTarget(Clamped(point));
}

void IKAimController::Rotate(float horizontal, float vertical) {
  SetTarget(m_head->Position() + FarAway * Direction(horizontal, vertical));
}

void IKAimController::LookForward() { SetTarget(m_forwardTarget->Position()); }

float IKAimController::SetTargetSmooth(Vec3 point, float speed, Done done) {
  if (Locked) return 0;
  const Vec3 head = m_head->Position(), reached = Clamped(point);
  m_targetChanging.Stop();
  m_targetChanging = StartRoutine(MoveTarget(reached, speed, std::move(done)));
  return Angle(reached - head, point - head);
}

void IKAimController::RotateSmooth(float horizontal, float vertical, float speed, Done done) {
  SetTargetSmooth(m_head->Position() + FarAway * Direction(horizontal, vertical), speed, std::move(done));
}

// Moves the target at an even pace.
Routine IKAimController::MoveTarget(Vec3 to, float speed, Done done) {
  const float pace = glm::distance(to, Solver().Target()) * speed * m_targetChangingSpeed;
  for (;;) {
    Solver().SetTarget(MoveTowards(Solver().Target(), to, pace * Clock::FrameTime()));
    if (Solver().Target() == to) break;
    co_await nextFrame();
  }
  if (done) done();
}

void IKAimController::SetSmoothTarget(Vec3 point, float speed, Done done, float speedCenter) {
  if (m_targetChanging.IsRunning()) return;
  m_targetChanging = StartRoutine(ApproachTarget(Clamped(point), speed, std::move(done), speedCenter));
}

Routine IKAimController::ApproachTarget(Vec3 to, float speed, Done done, float speedCenter) {
  constexpr float Near = 0.01f;  // metres
  while (glm::distance(to, Solver().Target()) > Near) {
    const float share = std::min(speed * m_targetChangingSpeed * Clock::FrameTime(), 1.0f);
    Solver().SetTarget(Lerp(Solver().Target(), to, share));
    CenterBodySmooth(speedCenter);
    co_await nextFrame();
  }
  Solver().SetTarget(to);
  CenterBodySmooth(speedCenter);
  if (done) done();
}

float IKAimController::AngleToBody() const {
  return Angle(m_root->Forward(), ProjectOnPlane(Solver().Target() - m_head->Position(), Up));
}

void IKAimController::TurnBody(float degrees) { m_root->SetRotation(m_root->Rotation() * AngleAxis(degrees, Up)); }

void IKAimController::RotateBodySmooth(float horizontal, float vertical, float speed) {
  const Vec3 look = Direction(horizontal, vertical);
  Solver().SetTarget(m_head->Position() + FarAway * look);
  if (AngleToBody() > m_maxAngle) {
    TurnBody(SignedAngle(m_root->Forward(), look, Up) * std::min(Clock::FrameTime() * speed * Haste, 1.0f));
  }
}

void IKAimController::RotateSmoothBody(float horizontal, float vertical, float speed, Done done) {
  Solver().SetTarget(m_head->Position() + FarAway * Direction(horizontal, vertical));
  if (!m_rotateSmoothBody.IsRunning()) m_rotateSmoothBody = StartRoutine(FaceTarget(speed, std::move(done)));
}

Routine IKAimController::FaceTarget(float speed, Done done) {
  while (AngleToBody() > Facing) {
    const float degrees = SignedAngle(m_root->Forward(), Solver().Target() - m_head->Position(), Up);
    TurnBody(degrees * std::min(Clock::FrameTime() * speed * Haste, 1.0f));
    co_await nextFrame();
  }
  if (done) done();
}

void IKAimController::CenterBodySmooth(float speed, Done done) {
  if (!m_bodyCentering.IsRunning()) m_bodyCentering = StartRoutine(CenterBody(speed, std::move(done)));
}

// Turns the body faster and faster, to catch up even with a target that moves on.
Routine IKAimController::CenterBody(float speed, Done done) {
  constexpr float Growing = 0.8f;
  for (float time = 0; AngleToBody() > Facing;) {
    time += Clock::FrameTime();
    const float degrees = SignedAngle(m_root->Forward(), Solver().Target() - m_head->Position(), Up);
    TurnBody(degrees * std::min(time * speed * Growing, 1.0f));
    co_await nextFrame();
  }
  if (done) done();
}

void IKAimController::SetWeight(float weight) { Solver().weight = weight; }

void IKAimController::SetWeightSmooth(float weight, bool centerBody, float speed, Done done) {
  if (std::abs(weight - Solver().weight) < 0.01f) return;
  m_weightChanging.Stop();
  m_weightChanging = StartRoutine(ChangeWeight(weight, centerBody, speed, std::move(done)));
}

Routine IKAimController::ChangeWeight(float weight, bool centerBody, float speed, Done done) {
  constexpr float Quicker = 3;
  const float pace = std::abs(weight - Solver().weight) * speed * Quicker;
  for (;;) {
    Solver().weight = MoveTowards(Solver().weight, weight, pace * Clock::FrameTime());
    if (Solver().weight == weight) break;
    if (centerBody) co_await CenterBody(speed * 2, {});
    co_await nextFrame();
  }
  if (done) done();
}

void IKAimController::StartLookingForward(float speed) {
  if (Locked) return;
  m_returnCamera.Stop();
  m_returnCamera = StartRoutine(FollowForward(speed));
}

Routine IKAimController::FollowForward(float speed) {
  Locked = true;
  for (float time = 0; Locked;) {
    time += Clock::FrameTime();
    Solver().SetTarget(Lerp(Solver().Target(), m_forwardTarget->Position(), time * speed));
    co_await nextFrame();
  }
}

void IKAimController::LookForwardSmooth(float speed, Done done) {
  if (Locked) return;
  m_returnCamera.Stop();
  m_returnCamera = StartRoutine(MoveTarget(m_forwardTarget->Position(), speed, std::move(done)));
}

void IKAimController::LookForwardSmoothWithDelay(float delay, float speed, Done done) {
  if (Locked || m_returnCamera) return;
  m_returnCamera = StartRoutine(LookForwardLater(m_forwardTarget->Position(), delay, speed, std::move(done)));
}

Routine IKAimController::LookForwardLater(Vec3 forward, float delay, float speed, Done done) {
  co_await seconds(delay);
  co_await MoveTarget(forward, speed, std::move(done));
}

void IKAimController::StopReturningCamera() {
  m_returnCamera.Stop();
  m_returnCamera = {};
  Locked = false;
}

static const Registered<IKAimController> registered;

}  // namespace game
