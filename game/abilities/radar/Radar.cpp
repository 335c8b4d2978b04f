#include <algorithm>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/radar/RadarFX.h"
#include "game/abilities/radar/RadarInstance.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/abilities/thrown/ThrowingAbilityController.h"
#include "game/audio/SoundController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/data/abilities/RadarAbilityEffectContainer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/player/Claims.h"
#include "game/player/PlayerTags.h"

namespace game {
namespace {

constexpr std::string_view Wave = "_SFX_SONARGRENADE_ON";
constexpr float Fading = 5;  // seconds from an effect's end until its last particles are gone

void Tint(ParticleSystem& particles, const Color& color) {
  for (auto& [time, own] : particles.colors.colors) own = color;
}

// What is seen of radars and scanners. Everybody sees a radar work, in the colour of its side; only its thrower also
// sees a wave run over the ground. A scanner is seen only by its owner.
class RadarEffectController final : public BaseGameObject, public NetCalls {
 public:
  // Called on the client whose player scans.
  void Play(Vec3 center) {
    if (const auto view = Object().Find<NetObject>()) {
      view->Call<&RadarEffectController::PlayGeneralEffect>(To::All);
    } else {
      ShowSphere(center, /*isFriend=*/true);
    }
    Shaders::SetKeyword(Wave, true);
    Shaders::Globals().Set("_SonarGrenadeCenter", Vec4(center, 0));
    m_waveEnd = Clock::Now() + m_preset->time;
  }

  // Called on every client as the radar is destroyed.
  void End() {
    if (!m_staticVfx) return;
    EndWork();
    SceneObject& last = ObjectPool::Spawn(*m_destroyVfxPrefab, {.position = Object().Position()});
    ObjectPool::Recycle(last, Fading);
    Object().Find<SoundController>()->LeaveSound("End", last);
  }

  void OnFrame() override {
    if (m_waveEnd == 0) return;
    ShowWave(std::clamp(1 - float(m_waveEnd - Clock::Now()) / m_preset->time, 0.0f, 1.0f));
    if (Clock::Now() >= m_waveEnd) EndWave();
  }

  void OnDisable() override {
    EndWave();
    EndWork();  // End() isn't called if the thrower has left
  }

  void ListCalls(Calls& calls) override { calls.On<From::Controller, &RadarEffectController::PlayGeneralEffect>(); }

  static void Fields(auto&& field) {
    using T = RadarEffectController;
    field(Names<&T::m_preset, &T::m_abilityPreset, &T::useRadiusFromAbilityPreset, &T::m_mainVfx>);
    field(Names<&T::m_staticVfxPrefab, &T::m_destroyVfxPrefab>, Optional);
  }

 private:
  void PlayGeneralEffect(const Caller& caller) {
    const auto sounds = Object().Find<SoundController>();
    sounds->MakeSound("Explosion"), sounds->MakeSound("Work");
    const Ref<IGamePlayerController> thrower = PlayerOf(caller.player);
    const bool isFriend = thrower && !thrower->IsEnemy();
    EndWork();  // the thrower's client may call this while the last effect still runs
    m_staticVfx = ObjectPool::Spawn(*m_staticVfxPrefab, {.position = Object().Position()});
    Tint(*m_staticVfx->Find<ParticleSystem>(), isFriend ? m_preset->friendColor : m_preset->enemyColor);
    ShowSphere(Object().Position(), isFriend);
  }

  void ShowSphere(Vec3 center, bool isFriend) const {
    const Color& color = isFriend ? m_preset->friendSphereColor : m_preset->enemySphereColor;
    RadarFX::Show(*m_mainVfx, center, Radius(), color, m_preset->lifetimeAndDuration);
  }

  float Radius() const {
    const auto* radar = dynamic_cast<const RadarAbilityContainer*>(m_abilityPreset.Get());
    const auto* scanner = dynamic_cast<const ScanerAbilityContainer*>(m_abilityPreset.Get());
    if (!useRadiusFromAbilityPreset || !(radar || scanner)) return m_preset->endRadius;
    return radar ? radar->radius : scanner->radius;
  }

  // `time`: 0 as the wave begins, 1 as it ends.
  void ShowWave(float time) const {
    const RadarAbilityEffectContainer& look = *m_preset;
    const float radius = Lerp(look.startRadius, Radius(), look.radiusCurve.At(time));
    ShaderValues& globals = Shaders::Globals();
    globals.Set("_SonarGrenadeRadius", 1 / std::max(radius, 0.01f));
    globals.Set("_SonarGrenadeGridSize", Lerp(look.startSize, look.endSize, look.sizeCurve.At(time)));
    globals.Set("_SonarGrenadeGridSharpness", Vec4(look.gridSharpness, look.gridSharpness / 2, 0, 0));
    globals.Set("_SonarGrenadeGridColor1", Lerp(look.startColor1, look.endColor1, look.color1Curve.At(time)));
    globals.Set("_SonarGrenadeGridColor2", Lerp(look.startColor2, look.endColor2, look.color2Curve.At(time)));
  }

  void EndWork() {
    const Ref<SceneObject> work = std::exchange(m_staticVfx, nullptr);
    if (!work) return;
    work->Find<ParticleSystem>()->Stop();
    ObjectPool::Recycle(*work, Fading);
  }

  void EndWave() {
    if (std::exchange(m_waveEnd, 0) != 0) Shaders::SetKeyword(Wave, false);
  }

  Ref<RadarAbilityEffectContainer> m_preset;
  Ref<ActiveAbility> m_abilityPreset;
  bool useRadiusFromAbilityPreset = true;
  Ref<SceneObject> m_mainVfx, m_staticVfxPrefab, m_destroyVfxPrefab, m_staticVfx;
  double m_waveEnd = 0;  // game time; 0: there is no wave
};

// Marks opponents of this client's player that are near this object.
class Radar final : public BaseGameObject {
 public:
  void TryScan(float maxDistance, float seconds, bool showEffect) const {
    const Vec3 center = Object().Position();
    if (showEffect && m_fxController) m_fxController->Play(center);
    for (const Ref<RadarInstance>& instance : Scenes::FindAll<RadarInstance>()) {
      if (glm::distance(instance->Object().Position(), center) < maxDistance) instance->SetVisibleRequest(seconds);
    }
  }

  static void Fields(auto&& field) { field(Names<&Radar::m_fxController>, Optional); }

 private:
  Ref<RadarEffectController> m_fxController;
};

// Marks all opponents around the player, and stays in use until the marks end.
class ScanerAbilityController final : public ActiveAbilityController {
 public:
  using Needs = Beside<Radar>;

 private:
  bool StartApply() override {
    if (!ActiveAbilityController::StartApply()) return false;
    const auto& preset = PresetAs<ScanerAbilityContainer>();
    Object().SetActive(true);
    MakeSound("Use");
    Object().Find<Radar>()->TryScan(preset.radius, preset.duration, /*showEffect=*/true);
    m_applied = true;
    lastApplyTime = Clock::Now() + preset.duration;
    return true;
  }

  void OnUpdate() override {
    ActiveAbilityController::OnUpdate();
    if (!m_applied || lastApplyTime >= Clock::Now()) return;
    m_applied = false;
    Object().SetActive(false);
    EndApplyHandler();
  }

  bool m_applied = false;
};

// A thrown radar. It sticks where it first touches the map, and marks opponents around it again and again.
class RadarController final : public ThrowableObject {
 public:
  void OnFrame() override {
    if (!IsLocal() || Destroyed()) return;
    if (m_deactivationTime == 0) {
      Object().SetRotation(Object().Rotation() * AngleAxis(m_rotationSpeed * Clock::FrameTime(), {0.6f, 0.6f, 0.5f}));
    } else if (Clock::Now() >= m_deactivationTime) {
      Destroy(/*isDelay=*/true);
    } else if (Clock::Now() >= m_nextScanEvent) {
      Scan(/*showEffect=*/false);
    }
  }

  static void Fields(auto&& field) {
    using T = RadarController;
    ThrowableObject::Fields(field);
    field(Names<&T::preset, &T::scanInterval, &T::m_rotationSpeed>);
  }

 private:
  void OnThrown() override { Object().Find<SoundController>()->MakeSound("Detonate"); }

  // The radar flies on through people, also dead ones, and through their shields.
  void OnLocalCollision(Collider& other) override {
    if (m_deactivationTime != 0 || std::ranges::count(PlayerTags::All, other.Object().Root().tag) > 0) return;
    Object().SetRotation({1, 0, 0, 0});
    StopForAll();
    m_deactivationTime = Clock::Now() + dynamic_cast<const RadarAbilityContainer&>(*preset).lifetime;
    Scan(/*showEffect=*/true);
  }

  void OnDestroyed() override { Object().Find<RadarEffectController>()->End(); }

  // Marks opponents a little longer than until the next scan, so that the marks don't flicker.
  void Scan(bool showEffect) {
    constexpr float Longer = 0.5f;
    m_nextScanEvent = Clock::Now() + scanInterval;
    const float radius = dynamic_cast<const RadarAbilityContainer&>(*preset).radius;
    Object().Find<Radar>()->TryScan(radius, scanInterval + Longer, showEffect);
  }

  Ref<ActiveAbility> preset;
  float scanInterval = 1;                              // seconds
  float m_rotationSpeed = 5;                           // degrees per second, in flight
  double m_nextScanEvent = 0, m_deactivationTime = 0;  // m_deactivationTime: 0 until the radar sticks
};

struct RadarAbilityController final : ThrowingAbilityController {};

const Registered<RadarEffectController> effect;
const Registered<Radar> radar;
const Registered<ScanerAbilityController> scanner;
const Registered<RadarController> registered;
const Registered<RadarAbilityController> ability;

}  // namespace
}  // namespace game
