#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/input/cameras/ICameraFOVController.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

class CameraFOVController final : public PlayerComponent, public ICameraFOVController {
 public:
  void ChangeBaseFOV(float percentFromMax, float seconds) override {
    m_baseChange.Stop();
    m_baseChange = StartRoutine(GoTo(std::clamp(percentFromMax, 0.0f, 1.0f) * m_referenceFov, seconds));
  }
  void ChangeBaseFOVMax(float percentFromMax, float seconds, bool isSmooth) override {
    const float target = (1 + std::clamp(percentFromMax, 0.0f, 1.0f)) * m_referenceFov;
    m_baseChange.Stop();
    m_baseChange = StartRoutine(isSmooth ? EaseTo(target, seconds) : GoTo(target, seconds));
  }
  void ChangeAdditiveFOV(std::function<float(float)> pattern, float seconds) override {
    m_additiveChange.Stop();
    m_additiveChange = StartRoutine(Play(std::move(pattern), seconds));
  }
  void SetAdditiveFOV(float degrees) override { m_additiveFov = degrees; }

  void OnPlayerInitialized() override {
    if (!Controller()->IsCurrentPlayer()) return;
    m_player = Object().Find<IGamePlayerController>();
    m_mainCamera = m_player->CameraInfo()->mainCamera;
    m_player->LocalPlayerRespawned += {this, &CameraFOVController::ResetFOV};
    UpdateManager::Instance().LateUpdateEvt += {this, &CameraFOVController::OnLateUpdate};
    Broadcaster::On<SettingsChanged>() += {this, &CameraFOVController::OnSettingsChanged};
    ResetFOV();
  }

 private:
  void OnLateUpdate() { m_mainCamera->fieldOfView = m_baseFov + m_additiveFov; }
  void OnSettingsChanged() {
    const Ref<IPlayerWeaponController> weapons = m_player->PlayerWeaponController();
    const Ref<IWeaponController> weapon = weapons ? weapons->CurrentWeapon() : nullptr;
    if (weapon && weapon->IsActiveAim()) {
      m_referenceFov = FromSettings();  // seen once the player stops aiming
    } else {
      ResetFOV();
    }
  }
  void ResetFOV() {
    m_baseChange.Stop();
    m_additiveChange.Stop();
    m_referenceFov = m_baseFov = FromSettings();
    m_additiveFov = 0;
    OnLateUpdate();
  }
  static float FromSettings() { return static_cast<float>(SettingsModel::Instance().CurrentConfig().FOVPlayer); }

  Routine GoTo(float target, float time) {
    const float start = m_baseFov;
    const double end = Clock::Now() + time;
    for (; Clock::Now() < end; co_await nextFrame())
      m_baseFov = Lerp(start, target, 1 - static_cast<float>(end - Clock::Now()) / time);
    m_baseFov = target;
  }
  Routine EaseTo(float target, float time) {
    constexpr float Near = 0.04f;
    for (float velocity = 0; std::abs(m_baseFov - target) > Near; co_await nextFrame())
      m_baseFov = SmoothDamp(m_baseFov, target, velocity, time, Clock::FrameTime());
    m_baseFov = target;
  }
  Routine Play(std::function<float(float)> pattern, float time) {
    for (float t = 0; t < time; co_await nextFrame()) {
      t = std::min(t + Clock::FrameTime(), time);
      m_additiveFov = pattern(t / time);
    }
  }

  Ref<IGamePlayerController> m_player;
  Ref<Camera> m_mainCamera;
  float m_referenceFov = FromSettings(), m_baseFov = m_referenceFov, m_additiveFov = 0;  // degrees
  RoutineHandle m_baseChange, m_additiveChange;
};
const Registered<CameraFOVController> registered;

}  // namespace
}  // namespace game
