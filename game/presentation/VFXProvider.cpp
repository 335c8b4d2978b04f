#include "game/presentation/VFXProvider.h"

#include "engine/physics/Physics.h"
#include "engine/render/ParticleSystem.h"

namespace game {

void VFXProvider::Play() {
  // If there is no ground at all below, the effect looks as it did last.
  if (const auto ground = Physics::Cast({Object().Position(), {0, -1, 0}}, Physics::Endless, m_ground)) {
    const bool isNear = ground->distance <= m_minDistance;
    Choose(isNear ? m_below : m_above, isNear ? m_above : m_below);
    m_vfx->FadeBefore(ground->point, ground->normal);
  }
  m_vfx->Play();
}

void VFXProvider::Stop() { m_vfx->Stop(); }

void VFXProvider::Choose(const VFXGroundDistanceData& chosen, const VFXGroundDistanceData& other) const {
  for (const Ref<SceneObject>& part : other._parts) part->SetActive(false);
  for (const Ref<SceneObject>& part : chosen._parts) part->SetActive(true);
  if (chosen._floatData.empty() && chosen._colorData.empty()) return;
  Material& material = *m_vfxRenderer->FirstMaterial();
  for (const auto& [name, value] : chosen._floatData) material.Set(name, value);
  for (const auto& [name, value] : chosen._colorData) material.Set(name, value);
}

static const Registered<VFXProvider> registered;

}  // namespace game
