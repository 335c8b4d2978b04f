#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/navigation/Navigation.h"

namespace engine {
namespace {

Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }

}  // namespace

bool NavAgent::SetDestination(Vec3 place) {
  if (!IsFinite(place)) {
    Log::Error("NavAgent on " + Object().name + ": a destination that isn't finite");
    return false;
  }
  return SetPath(NavMesh::Current().Plan(Feet(), place));
}

bool NavAgent::SetPath(const NavPath& path) {
  ResetPath();
  if (!IsActiveAndEnabled()) return false;
  m_path = path;
  return !path.corners.empty();
}

void NavAgent::ResetPath() {
  m_path = {};
  m_next = 0;
}

float NavAgent::RemainingDistance() const {
  float distance = 0;
  Vec3 from = Feet();
  for (std::size_t i = m_next; i < m_path.corners.size(); ++i) {
    distance += glm::distance(from, m_path.corners[i]);
    from = m_path.corners[i];
  }
  return distance;
}

void NavAgent::OnDisable() {
  ResetPath();
  m_velocity = Vec3{0};
}

void NavAgent::OnFrame() {
  const float seconds = Clock::FrameTime();
  const float left = std::max(0.0f, RemainingDistance() - stoppingDistance);
  if (seconds <= 0 || (left == 0 && m_velocity == Vec3{0})) return;
  // Slow enough for the agent to stop at the end.
  const float wanted = std::min({speed, std::sqrt(2 * acceleration * left), left / seconds});
  const float now = MoveTowards(glm::length(Flat(m_velocity)), wanted, acceleration * seconds);
  const Vec3 from = Feet();
  const Vec3 to = m_path.corners.empty() ? from + Normalized(m_velocity) * now * seconds : Along(now * seconds, m_next);
  const std::optional<Vec3> end = NavMesh::Current().Walk(from, to);
  if (!end) return;
  Object().SetPosition(*end + Vec3(0, baseOffset, 0));
  m_velocity = now > 0 ? (to - from) / seconds : Vec3{0};
  Turn(seconds);
  // The agent got less than half as far as it should: somebody has pushed it aside, and a wall stands before its next
  // corner. It needs another way.
  if (m_next < m_path.corners.size() && glm::distance(Flat(*end), Flat(to)) > glm::distance(Flat(from), Flat(to)) / 2)
    SetPath(NavMesh::Current().Plan(Feet(), m_path.corners.back()));
}

Vec3 NavAgent::PointAhead(float way) const {
  std::size_t next = m_next;
  return Along(way, next) + Vec3(0, baseOffset, 0);
}

// The place on the route `way` metres ahead of the agent, also round corners. `next` is the agent's next corner, and
// becomes the first corner beyond that place.
Vec3 NavAgent::Along(float way, std::size_t& next) const {
  Vec3 at = Feet();
  for (; next < m_path.corners.size(); ++next) {
    const Vec3 corner = m_path.corners[next];
    const float distance = glm::length(Flat(corner - at));
    if (distance > way) return at + (corner - at) * (way / distance);
    way -= distance;
    at = corner;
  }
  return at;
}

void NavAgent::Turn(float seconds) {
  const Vec3 ahead = Flat(m_velocity);
  if (!turns || glm::length(ahead) < 0.01f) return;
  const float now = ToEuler(Object().Rotation()).y, wanted = ToEuler(LookRotation(ahead)).y;
  Object().SetRotation(FromEuler({0, MoveTowardsAngle(now, wanted, turnSpeed * seconds), 0}));
}

static const Registered<NavAgent> registered;

}  // namespace engine
