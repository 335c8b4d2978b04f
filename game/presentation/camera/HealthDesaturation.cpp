#include <algorithm>

#include "engine/core/Engine.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"

namespace game {

// Takes the world's colours away as the local player loses health.
class HealthDesaturation final : public BaseGameObject {
 public:
  void OnStart() override {
    m_playerController = Object().FindInParents<IGamePlayerController>();
    if (!m_playerController || !m_playerController->IsCurrentPlayer()) return Destroy();
    m_playerController->OnPlayerControllerInitialized({this, &HealthDesaturation::Begin});
  }

  void OnDestroy() override {
    if (m_isMine) SetSaturation(1);
  }

 private:
  void Begin() {
    m_isMine = true;
    SetSaturation(1);
    m_playerController->PlayerHealthUpdated += {this, &HealthDesaturation::FollowHealth};
    m_playerController->LocalPlayerBecomesDead +=
        {this, [this](const auto&) { Fade(m_preset->killerSaturation, m_preset->deathDelay); }};
    m_playerController->LocalPlayerRespawned += By(this, [this](IGamePlayerController&) {
      m_fade.Stop();
      SetSaturation(1);
    });
  }

  void FollowHealth() {
    const PlayerHealth& health = m_playerController->Health();
    const float share = static_cast<float>(health.hp) / static_cast<float>(std::max(1, health.maxHp));
    Fade(m_preset->desaturationCurve.At(std::clamp(share / m_preset->startHealthPercentage, 0.0f, 1.0f)), 0);
  }

  void Fade(float saturation, float delay) {
    m_fade.Stop();
    m_fade = StartRoutine(FadeTo(saturation, delay));
  }

  Routine FadeTo(float saturation, float delay) {
    if (delay > 0) co_await seconds(delay);
    const float start = GlobalSaturationContainer::Instance()->saturation;
    const float length = start > saturation ? m_preset->timeDesaturationDamage : m_preset->timeDesaturationHeal;
    for (float passed = 0; passed < length; passed += Clock::FrameTime()) {
      SetSaturation(Lerp(start, saturation, passed / length));
      co_await nextFrame();
    }
    SetSaturation(saturation);
  }

  static void SetSaturation(float saturation) { GlobalSaturationContainer::Instance()->saturation = saturation; }

  Ref<DamageEffectsContainer> m_preset = DamageEffectsContainer::Instance();
  Ref<IGamePlayerController> m_playerController;
  RoutineHandle m_fade;
  bool m_isMine = false;
};

static const Registered<HealthDesaturation> registered;

}  // namespace game
