#include "game/bots/BotNavMeshController.h"

#include <algorithm>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/physics/Physics.h"

namespace game {

void BotNavMeshController::OnCreate() {
  m_agent = Object().Find<NavAgent>();
  m_body = Object().Find<CharacterController>();
}

void BotNavMeshController::SetDestination(Vec3 place) {
  m_agent->SetDestination(place);
  m_destination = place;
  m_setOut = Clock::Now();
}

void BotNavMeshController::SetDestinationSafe(Vec3 place) {
  const Vec3 feet = Object().Position() - Vec3(0, m_agent->baseOffset, 0);
  if (!NavMesh::Current().Plan(feet, place).corners.empty()) SetDestination(place);
}

void BotNavMeshController::ResetPath() { m_agent->ResetPath(); }

bool BotNavMeshController::ReachedDestination(float distance) const {
  constexpr double Patience = 1;  // seconds without progress after which the bot gives up
  return m_agent->RemainingDistance() < distance || Clock::Now() > std::max(m_markTime, m_setOut) + Patience;
}

void BotNavMeshController::OnLateFrame() {
  constexpr float Leap = 1;  // metres in one frame: a bot that got farther was put there
  constexpr float Step = 1;  // metres from m_mark that count as progress
  const Vec3 wanted = Object().Position(), way = wanted - m_lastPlace;
  const bool wasPutElsewhere = glm::length(way) >= Leap;
  if (m_agent->IsActiveAndEnabled() && !wasPutElsewhere && NoticeOthers()) {
    Object().SetPosition(m_lastPlace);
    Squeeze(Apart({way.x, 0, way.z}));
    if (!m_goesThrough) Hesitate();
  } else {
    m_isAside = false;
  }
  if (wasPutElsewhere) m_lastPlace = wanted;
  m_returnVel = (Object().Position() - m_lastPlace) / std::max(Clock::FrameTime(), 0.001f);
  m_lastPlace = Object().Position();
  if (way != Vec3{0} && (m_isAside || glm::distance(m_mark, m_lastPlace) < Step)) return;
  m_mark = m_lastPlace;
  m_markTime = Clock::Now();
}

// Adds to `way` a push out of people in whom the bot stands. Team-mates don't stop each other, so without it they would
// all end in one place.
Vec3 BotNavMeshController::Apart(Vec3 way) const {
  constexpr float Haste = 8;     // metres per second for each metre of overlap
  constexpr float Bit = 0.001f;  // metres of random shift, so that even two in exactly the same place move apart
  const LayerMask who = Layers::GetLayerMasks({"Player", "Enemy", "Friend"});
  Random& random = Random::Shared();
  Vec3 out{0};
  for (const Ref<Collider>& near : Physics::Overlap(Object().Position(), m_body->radius, who)) {
    if (&near->Object().Root() == &Object()) continue;
    const Vec3 from = Object().Position() - near->Object().Root().Position();
    const Vec3 side(from.x + random.Between(-Bit, Bit), 0, from.z + random.Between(-Bit, Bit));
    out += Normalized(side) * std::max(2 * m_body->radius - glm::length(side), 0.0f);
  }
  const Vec3 side = Normalized(out);
  const float already = m_goesThrough ? 0 : glm::dot(side, way);
  return way + side * std::max(glm::length(out) * Haste * Clock::FrameTime() - already, 0.0f);
}

// Whether a person or a thing is near. Also sets m_goesThrough: a bot that is stuck, say between a wall and the wagon,
// may walk through people and things until none is near any more.
bool BotNavMeshController::NoticeOthers() {
  constexpr float Reach = 0.7f;
  constexpr double Patience = 1.5;
  const auto isOther = [this](const Ref<Collider>& near) { return &near->Object().Root() != &Object(); };
  const LayerMask who = Layers::GetLayerMasks({"Default", "Player", "Enemy", "Friend"});
  const bool isThere = std::ranges::any_of(Physics::Overlap(Object().Position(), Reach, who), isOther);
  m_goesThrough = isThere && (m_goesThrough || Clock::Now() > m_markTime + Patience);
  return isThere;
}

// Passes whoever is in the way: on the right, as people do, or on the left if the right is closed. The bot steps aside
// when it gets less than half as far as it wants, and walks straight on again once it gets nearly as far as it wants.
// With one limit for both it would tremble in front of a wagon.
void BotNavMeshController::Squeeze(Vec3 way) {
  const Vec3 from = Object().Position();
  if (m_goesThrough) {
    m_isAside = false;
    Object().SetPosition(from + way);
    return StayOnMesh();
  }
  const auto getsOn = [&](Vec3 by, float share) {
    Object().SetPosition(from);
    m_body->Move(by);
    StayOnMesh();
    return glm::distance(from, Object().Position()) >= glm::length(by) * share;
  };
  m_isAside = !getsOn(way, m_isAside ? 0.9f : 0.5f);
  if (!m_isAside) m_side = 1;
  if (m_isAside && !getsOn(glm::cross(Vec3(0, m_side, 0), way), 0.5f)) m_side = -m_side;
}

// A bot that would step back to where it has just come from stands still for a moment: otherwise it would tremble.
void BotNavMeshController::Hesitate() {
  constexpr double Pause = 0.05;  // seconds
  if (glm::dot(Object().Position() - m_lastPlace, m_returnVel) < 0) m_standsUntil = Clock::Now() + Pause;
  if (Clock::Now() < m_standsUntil) Object().SetPosition(m_lastPlace);
}

// Keeps the bot on the ground's mesh, which ends before walls, and at ledges, where nothing else would stop a body.
void BotNavMeshController::StayOnMesh() {
  const Vec3 root(0, m_agent->baseOffset, 0);
  const auto reached = NavMesh::Current().Walk(m_lastPlace - root, Object().Position() - root);
  Object().SetPosition(reached ? *reached + root : m_lastPlace);
}

static const Registered<BotNavMeshController> registered;

}  // namespace game
