#include "game/presentation/decals/DecalController.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/render/ParticleSystem.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/rendering/IDecalsController.h"

namespace game {

DecalController& DecalController::Show(const SceneObject& prefab, Vec3 position, const DecalInfo& info,
                                       Vec3 lookDirection) {
  SceneObject& copy = ObjectPool::Spawn(prefab, {.position = position, .setActive = false});
  DecalController& mark = *copy.Find<DecalController>();
  mark.SetDataInst(info, lookDirection);
  return mark;
}

void DecalController::SetDataInst(const DecalInfo& info, Vec3 lookDirection) {
  m_bearer = info.controller;
  if (m_bearer) {
    for (const Ref<ParticleSystem>& last : std::exchange(m_bearer->LastDecals, {}))
      if (last) last->StopAndClear();
  }
  for (const Decal& part : m_decals)
    if (part.particles) part.particles->Object().SetActive(false);
  Object().SetActive(true);
  StartRoutine(Live(info, lookDirection));
}

Routine DecalController::Live(DecalInfo info, Vec3 lookDirection) {
  if (m_delay > 0) co_await seconds(m_delay);
  Appear(info, lookDirection);
  co_await seconds(m_timeToRemove);
  ForceRecycle();
}

void DecalController::Appear(const DecalInfo& info, Vec3 lookDirection) {
  for (const Decal& part : m_decals) {
    if (part.particles) {
      part.particles->Object().SetActive(true);
      part.particles->Object().SetLocalScale(Vec3(part.scale));
      if (part.interrupted && m_bearer) m_bearer->LastDecals.push_back(part.particles);
    }
    const Vec3 towards = part.useLookDirection && lookDirection != Vec3(0) ? lookDirection : info.direction;
    if (towards != Vec3(0)) Object().SetRotation(LookRotation(towards));
  }
  for (const Decal& part : m_decals)
    if (part.particles) part.particles->FadeBefore(Object().Position(), Object().Forward());
  if (m_bearer && (m_isLocal || m_bearer->ForceLocalDecal())) Object().SetParent(m_bearer->Object());
  if (m_isLocalHit && info.hitTransform) Object().SetParent(info.hitTransform);
  Object().SetRotation(Object().Rotation() * AngleAxis(Random::Shared().Between(0, 360), {0, 0, 1}));
}

void DecalController::ForceRecycle() {
  if (m_bearer) {
    std::erase_if(m_bearer->LastDecals,
                  [this](const auto& last) { return !last || last->Object().IsAtOrBelow(Object()); });
  }
  OnRecycle.Raise(*this);
  ObjectPool::Recycle(Object());
}

void DecalController::OnDisable() {
  for (const Decal& part : m_decals)
    if (part.particles) part.particles->StopAndClear();
}

static const Registered<DecalController> registered;

}  // namespace game
