#include "game/abilities/radar/RadarEffectController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "game/audio/SoundController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/pools/ObjectPool.h"

namespace game {
namespace {

constexpr std::string_view Wave = "_SFX_SONARGRENADE_ON";

bool IsFriend(Actor actor) {
  const auto scene = FindController<IBattleSceneController>();
  const Ref<IGamePlayerController> thrower = scene ? scene->GetPlayerByPhoton(actor) : nullptr;
  return thrower && !thrower->IsEnemy();
}

void Tint(ParticleSystem& particles, const Color& color) {
  for (auto& [time, own] : particles.colors.colors) own = color;
}

}  // namespace

float RadarEffectController::Radius() const {
  const auto* radar = dynamic_cast<const RadarAbilityContainer*>(m_abilityPreset.Get());
  return useRadiusFromAbilityPreset && radar ? radar->radius : m_preset->endRadius;
}

void RadarEffectController::Play(Vec3 center) {
  Object().Find<NetObject>()->Call<&RadarEffectController::PlayGeneralEffect>(To::All);
  Shaders::SetKeyword(Wave, true);
  Shaders::Globals().Set("_SonarGrenadeCenter", Vec4(center, 0));
  m_waveEnd = Clock::Now() + m_preset->time;
}

void RadarEffectController::ListCalls(Calls& calls) {
  calls.On<From::Controller, &RadarEffectController::PlayGeneralEffect>();
}

void RadarEffectController::PlayGeneralEffect(const Caller& caller) {
  const auto sounds = Object().Find<SoundController>();
  sounds->MakeSound("Explosion"), sounds->MakeSound("Work");
  const bool isFriend = IsFriend(caller.player);
  m_staticVfx = ObjectPool::Spawn(*m_staticVfxPrefab, {.position = Object().Position()});
  Tint(*m_staticVfx->Find<ParticleSystem>(), isFriend ? m_preset->friendColor : m_preset->enemyColor);
  Tint(*m_mainVfx, isFriend ? m_preset->friendSphereColor : m_preset->enemySphereColor);
  m_mainVfx->lifetime = Vec2(m_preset->lifetimeAndDuration);
  m_mainVfx->speed = Vec2(Radius() / m_preset->lifetimeAndDuration);
  m_mainVfx->Play();
}

void RadarEffectController::OnFrame() {
  if (m_waveEnd == 0) return;
  ShowWave(std::clamp(1 - float(m_waveEnd - Clock::Now()) / m_preset->time, 0.0f, 1.0f));
  if (Clock::Now() >= m_waveEnd) EndWave();
}

void RadarEffectController::ShowWave(float time) const {
  const RadarAbilityEffectContainer& look = *m_preset;
  const float radius = Lerp(look.startRadius, Radius(), look.radiusCurve.At(time));
  ShaderValues& globals = Shaders::Globals();
  globals.Set("_SonarGrenadeRadius", 1 / std::max(radius, 0.01f));
  globals.Set("_SonarGrenadeGridSize", Lerp(look.startSize, look.endSize, look.sizeCurve.At(time)));
  globals.Set("_SonarGrenadeGridSharpness", Vec4(look.gridSharpness, look.gridSharpness / 2, 0, 0));
  globals.Set("_SonarGrenadeGridColor1", Lerp(look.startColor1, look.endColor1, look.color1Curve.At(time)));
  globals.Set("_SonarGrenadeGridColor2", Lerp(look.startColor2, look.endColor2, look.color2Curve.At(time)));
}

void RadarEffectController::EndWave() {
  if (std::exchange(m_waveEnd, 0) != 0) Shaders::SetKeyword(Wave, false);
}

void RadarEffectController::OnDisable() { EndWave(); }

void RadarEffectController::End() {
  constexpr float Fading = 5;  // seconds
  if (!m_staticVfx) return;
  m_staticVfx->Find<ParticleSystem>()->Stop();
  ObjectPool::Recycle(*m_staticVfx, Fading);
  SceneObject& last = ObjectPool::Spawn(*m_destroyVfxPrefab, {.position = Object().Position()});
  ObjectPool::Recycle(last, Fading);
  Object().Find<SoundController>()->LeaveSound("End", last);
}

static const Registered<RadarEffectController> registered;

}  // namespace game
