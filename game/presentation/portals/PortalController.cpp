#include "game/presentation/portals/PortalController.h"

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "engine/render/ParticleSystem.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/presentation/portals/PortalContainers.h"

namespace game {

void PortalController::Init(Origin below) {
  m_vfx->StopAndClear();
  StartRoutine(Open(std::move(below)));
}

Routine PortalController::Open(Origin below) {
  constexpr float UntilTheBodyLies = 0.1f, ClosingSeconds = 2;
  co_await seconds(m_preset->_openingDelay + UntilTheBodyLies);
  if (!Place(below)) {
    ObjectPool::Recycle(Object());
    co_return;
  }
  Trigger("Open");
  StartRoutine(Emit());
  co_await seconds(m_preset->_closingDelay);
  Trigger("Close");
  m_vfx->Stop();
  co_await seconds(ClosingSeconds);
  ObjectPool::Recycle(Object());
}

bool PortalController::Place(const Origin& below) {
  constexpr float Deepest = 10;
  const Ref<SceneObject> origin = below();
  const auto ground =
      origin ? Physics::Cast({origin->Position(), {0, -1, 0}}, Deepest, m_layerMask) : std::optional<RayHit>();
  if (!ground) return false;
  Object().SetPosition(ground->point);
  Object().SetRotation(LookRotation(glm::cross(Vec3(1, 0, 0), ground->normal), ground->normal));
  return true;
}

Routine PortalController::Emit() {
  m_vfx->Play();
  const double start = Clock::Now();
  for (double passed = 0; passed < m_preset->_time; passed = Clock::Now() - start) {
    m_vfx->rate = Lerp(m_preset->_startRate, m_preset->_endRate, static_cast<float>(passed / m_preset->_time));
    co_await nextFrame();
  }
}

void PortalController::Trigger(std::string_view name) {
  if (const Ref<Animator> animator = Object().Find<Animator>()) animator->SetTrigger(name);
}

static const Registered<PortalController> registered;

}  // namespace game
