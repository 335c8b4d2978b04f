#include "game/battle/objectives/WagonController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/objectives/Zone.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

constexpr float FarOff = 3;  // metres

float Any(float from, float to) { return Random::Shared().Between(from, to); }

}  // namespace

void WagonController::OnCreate() {
  m_length = m_track.Length();
  Place();
}

void WagonController::OnEnable() { ControllersManager::Instance().AddController(this); }
void WagonController::OnDisable() { ControllersManager::Instance().RemoveController(this); }

void WagonController::OnFrame() {
  const ZoneCrowd contact = WhoIsWithin(m_wagon->Position(), m_preset->outZoneRadius);
  const ZoneCrowd pushing = WhoIsWithin(m_wagon->Position(), m_preset->inZoneRadius);
  if (std::exchange(m_contact, contact) != contact) PlayersContactIdWasUpdated.Raise();
  if (!IsBattleRunning()) return;
  m_motion.Advance(m_contact, pushing.blue > 0, *m_preset, Clock::FrameTime());
  if (!Room::Current().IsMaster() && std::abs(m_motion.distance - m_receivedDistance) > m_preset->errorDistance) {
    m_motion.distance = MoveTowards(m_motion.distance, m_receivedDistance, m_preset->errorSpeed * Clock::FrameTime());
  }
  m_motion.distance = std::clamp(m_motion.distance, 0.0f, m_length);
  Place();
}

// It looks along the track, and so turns evenly at its corners.
void WagonController::Place() {
  constexpr float HalfLength = 1.2f;
  const Vec3 back = m_track.At(m_motion.distance - HalfLength), front = m_track.At(m_motion.distance + HalfLength);
  m_wagon->SetPosition(m_track.At(m_motion.distance));
  m_wagon->SetRotation(LookRotation(front - back));
}

Vec3 WagonController::RandomPosition() const {
  return m_wagon->ToWorld(Vec3(Random::Shared().Below(2) * 2 - 1, 0, Any(-3, 3)));
}
Vec3 WagonController::RandomCirclePosition() const {
  const float angle = Any(0, 360);
  return m_wagon->Position() + AngleAxis(angle, {0, 1, 0}) * Vec3(0, 0, 3.5f);
}
Vec3 WagonController::RandomBehindLinePosition() const { return m_wagon->ToWorld(Vec3(Any(-3, 3), 0, Any(-3, -1.5f))); }

void WagonController::WriteState(ByteWriter& to) {
  to.Put(m_motion.distance);
  to.Put(m_motion.captureProgress);
  to.Put(m_motion.sinceLeft);
}

void WagonController::ReadState(ByteReader& from) {
  const auto distance = from.Get<float>(), progress = from.Get<float>(), sinceLeft = from.Get<float>();
  if (!from.Ok()) return;
  m_receivedDistance = distance;
  if (std::abs(m_motion.distance - distance) > FarOff) m_motion.distance = distance;  // one has just come
  m_motion.captureProgress = progress;
  m_motion.sinceLeft = sinceLeft;
}

static const Registered<WagonController> registered;

}  // namespace game
