#include "engine/physics/bodies/Surroundings.h"

namespace engine {

Surroundings::~Surroundings() {
  for (auto& [id, obstacle] : m_obstacles) m_bullet.world.removeCollisionObject(&obstacle->object);
}

void Surroundings::Follow(const Space::Place& place) {
  std::unique_ptr<Obstacle>& known = m_obstacles[place.collider->Id()];
  const bool isNew = !known;
  if (isNew) known = std::make_unique<Obstacle>();
  Obstacle& obstacle = *known;
  obstacle.parts = {&place};
  obstacle.lastStep = m_step;
  if (!isNew && obstacle.poseVersion == place.poseVersion && obstacle.form == place.form) return;

  if (!isNew) NoteMove(obstacle);
  obstacle.form = place.form;
  obstacle.poseVersion = place.poseVersion;
  BulletShape shape = ToBullet(place.shape);
  if (isNew || !HaveSameSize(shape, obstacle.is)) {
    Enter(obstacle, std::move(shape));
  } else {
    obstacle.object.setWorldTransform(shape.pose);
    m_bullet.world.updateSingleAabb(&obstacle.object);
  }
  if (!isNew) NoteMove(obstacle);
}

void Surroundings::Enter(Obstacle& obstacle, BulletShape shape) {
  btCollisionObject& object = obstacle.object;
  if (obstacle.is.shape) m_bullet.world.removeCollisionObject(&object);
  obstacle.is = std::move(shape);
  object.setCollisionShape(obstacle.is.shape.get());
  object.setWorldTransform(obstacle.is.pose);
  object.setUserPointer(static_cast<Solid*>(&obstacle));
  object.setFriction(1);  // Bullet multiplies the values of both sides, so only the body's own count
  object.setRestitution(1);
  object.forceActivationState(ISLAND_SLEEPING);  // awake, it and all that lies on it would be checked in each step
  m_bullet.world.addCollisionObject(&object, btBroadphaseProxy::StaticFilter,
                                    btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
}

void Surroundings::RemoveOthers() {
  std::erase_if(m_obstacles, [this](const auto& entry) {
    Obstacle& obstacle = *entry.second;
    if (obstacle.lastStep == m_step) return false;
    obstacle.parts.clear();
    NoteMove(obstacle);
    m_bullet.world.removeCollisionObject(&obstacle.object);
    return true;
  });
  // Bodies are woken last. WakeNear reads the places of all obstacles that Bullet holds, and a lost one has no place.
  for (const Move& move : std::exchange(m_moves, {})) WakeNear(move);
  ++m_step;
}

void Surroundings::NoteMove(const Obstacle& obstacle) {
  Move move{.mover = obstacle.Part(0)};
  obstacle.is.shape->getAabb(obstacle.object.getWorldTransform(), move.min, move.max);
  m_moves.push_back(move);
}

// Bodies at rest don't notice by themselves that their ground moves away: wakes those that may have lain on it.
void Surroundings::WakeNear(const Move& move) {
  struct Waker : btBroadphaseAabbCallback {
    const Space::Place* mover;
    bool process(const btBroadphaseProxy* proxy) override {
      auto& body = *static_cast<btCollisionObject*>(proxy->m_clientObject);
      const Space::Place* part = Solid::Of(body).Part(0);
      if (!mover || !part || Space::CanMeet(*mover, *part)) body.activate();
      return true;
    }
  } waker;
  waker.mover = move.mover;
  m_bullet.broadphase.aabbTest(move.min, move.max, waker);
}

}  // namespace engine
