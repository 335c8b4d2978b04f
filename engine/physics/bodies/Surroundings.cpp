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

  if (!isNew) WakeNear(obstacle);
  obstacle.form = place.form;
  obstacle.poseVersion = place.poseVersion;
  BulletShape shape = ToBullet(place.shape);
  if (isNew || !HaveSameSize(shape, obstacle.is)) {
    Enter(obstacle, std::move(shape));
  } else {
    obstacle.object.setWorldTransform(shape.pose);
    m_bullet.world.updateSingleAabb(&obstacle.object);
  }
  if (!isNew) WakeNear(obstacle);
}

void Surroundings::Enter(Obstacle& obstacle, BulletShape shape) {
  btCollisionObject& object = obstacle.object;
  if (obstacle.is.shape) m_bullet.world.removeCollisionObject(&object);
  obstacle.is = std::move(shape);
  object.setCollisionShape(obstacle.is.shape.get());
  object.setWorldTransform(obstacle.is.pose);
  object.setUserPointer(static_cast<Solid*>(&obstacle));
  object.setFriction(1);  // Bullet multiplies both sides': the body's own count
  object.setRestitution(1);
  m_bullet.world.addCollisionObject(&object, btBroadphaseProxy::StaticFilter,
                                    btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
}

void Surroundings::RemoveOthers() {
  std::erase_if(m_obstacles, [this](const auto& entry) {
    Obstacle& obstacle = *entry.second;
    if (obstacle.lastStep == m_step) return false;
    WakeNear(obstacle);
    m_bullet.world.removeCollisionObject(&obstacle.object);
    return true;
  });
  ++m_step;
}

// Bodies at rest don't notice by themselves that their ground moves away.
void Surroundings::WakeNear(const Obstacle& obstacle) {
  struct Waker : btBroadphaseAabbCallback {
    bool process(const btBroadphaseProxy* proxy) override {
      static_cast<btCollisionObject*>(proxy->m_clientObject)->activate();
      return true;
    }
  } waker;
  btVector3 min, max;
  obstacle.is.shape->getAabb(obstacle.object.getWorldTransform(), min, max);
  m_bullet.broadphase.aabbTest(min, max, waker);
}

}  // namespace engine
