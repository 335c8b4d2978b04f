#include "game/weapons/hands/AimMode.h"

#include "engine/core/Engine.h"
#include "engine/render/Renderer.h"
#include "game/battle/BattleEvents.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/input/cameras/ICameraFOVController.h"
#include "game/input/cameras/IPlayerCameraController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/rendering/GraphicsManager.h"
#include "game/rendering/ISubResolutionRendering.h"

namespace game {
namespace {

int Tuned(int fov) { return SettingsModel::Instance().CurrentConfig().FovOf(fov); }

}  // namespace

AimMode::AimMode(IPlayerWeaponController& owner, Component& host)
    : m_owner(owner), m_host(host), m_cameraFov(host.Object().Find<ICameraFOVController>()),
      m_camera(host.Object().Find<IPlayerCameraController>()) {
  const auto effects = owner.PlayerController()->CameraInfo()->cameraTransform->Find<ICameraEffectsManager>();
  if (effects) m_subResolution = effects->SubResolutionRendering();
}

void AimMode::AimHandler() {
  const Ref<IWeaponController> weapon = m_owner.CurrentWeapon();
  if (!weapon || m_owner.CurrentUseWeapon() != WeaponInternalType::Main) return;
  const bool isBusy = weapon->IsReloading() || weapon->CurrentClipAmmo() <= 0 || m_scope.IsRunning();
  if (!isBusy && Preset().isAimAvailable) ChangeAim(!weapon->IsActiveAim());
}

void AimMode::ChangeAim(bool aim) {
  if (!m_owner.CurrentWeapon() || m_owner.CurrentWeapon()->IsActiveAim() == aim) return;
  m_owner.CurrentWeapon()->ChangeStateAim(aim, false);
  Preset().isSpriteAim ? LookThroughScope(aim) : LookThroughSight(aim);
  if (m_camera) m_camera->ChangeSensWeaponCam(aim ? Preset().sensAimPercent : 1);
  if (aim) Broadcaster::Raise(LocalPlayerAimed{});
}

void AimMode::LookThroughSight(bool aim) {
  constexpr float back = 0.9f;  // lowering the gun takes a little less time
  const float seconds = Preset().aimFovTime * Preset().aimFovSpeedChangeMultipler;
  if (m_cameraFov) m_cameraFov->ChangeBaseFOV(aim ? Preset().aimFOV : 1, aim ? seconds : seconds * back);
  m_meshFov.Stop();
  m_meshFov = m_host.StartRoutine(ChecngeMeshFov(float(aim ? Preset().fovAim : Tuned(Preset().fov))));
  m_owner.AimStateChanged.Raise(*m_owner.CurrentWeapon(), aim);
}

void AimMode::LookThroughScope(bool aim) {
  const WeaponContainer& preset = Preset();
  const float seconds = aim ? preset.aimFovTime : preset.timeShowBlackEndAim;
  m_scope.Stop();
  m_scope = m_host.StartRoutine(WaitActivateAim(aim, seconds));
  m_hands.Stop();
  m_hands = m_host.StartRoutine(ChangeHandMehsStateDelayed(!aim, aim ? preset.meshTurnOffTime : preset.meshTurnOnTime));
  m_owner.SniperAimStateChanged.Raise(*m_owner.CurrentWeapon(),
                                      {.state = aim,
                                       .timeStart = aim ? (1 - preset.blackShowPerc) * seconds : seconds,
                                       .timeChange = seconds,
                                       .timeDestroyAim = preset.timeDestroyBlackAim});
}

Routine AimMode::WaitActivateAim(bool aim, float timeWait) {
  co_await seconds(timeWait);
  if (m_cameraFov && m_owner.CurrentWeapon()) m_cameraFov->ChangeBaseFOV(aim ? Preset().aimFOV : 1, 0);
  SetFishEye(aim);
}

Routine AimMode::ChangeHandMehsStateDelayed(bool visible, float timeWait) {
  co_await seconds(timeWait);
  ChangeHandMehsState(visible);
}

Routine AimMode::ChecngeMeshFov(float target) {
  constexpr float degreesPerSecond = 100;
  while (!Approximately(m_currentFov, target)) {
    m_currentFov = MoveTowards(m_currentFov, target, degreesPerSecond * Clock::FrameTime());
    if (const auto graphics = GraphicsManager::Instance()) graphics->SetFOV(m_currentFov);
    co_await nextFrame();
  }
}

void AimMode::DisableAimImmidiate() {
  constexpr float seconds = 0.2f;
  for (RoutineHandle* running : {&m_scope, &m_hands, &m_meshFov}) running->Stop();
  ChangeHandMehsState(true);
  SetFishEye(false);
  if (m_cameraFov) m_cameraFov->ChangeBaseFOV(1, seconds);
  if (m_camera) m_camera->ChangeSensWeaponCam(1);

  const Ref<IWeaponController> weapon = m_owner.CurrentWeapon();
  if (weapon) ResetFovAndOffset(weapon->Preset().fov, weapon->Preset().offset);
  if (!weapon || !weapon->IsActiveAim()) return;
  weapon->ChangeStateAim(false, true);
  m_owner.AimStateChanged.Raise(*weapon, false);
  if (Preset().isSpriteAim)
    m_owner.SniperAimStateChanged.Raise(*weapon, {.force = true, .timeDestroyAim = Preset().timeDestroyBlackAim});
}

void AimMode::ResetFovAndOffset(int fov, Vec3 offset) {
  m_meshFov.Stop();
  m_currentFov = float(Tuned(fov));
  if (const auto graphics = GraphicsManager::Instance()) graphics->SetWeaponFOVandOffset(m_currentFov, offset);
}

// Shows or hides only the hands: the gun shows and hides itself.
void AimMode::ChangeHandMehsState(bool visible) const {
  SceneObject& root = *m_owner.PlayerController()->CameraInfo()->fpvRoot;
  for (const Ref<SkinnedMeshRenderer>& hand : root.FindAllInChildren<SkinnedMeshRenderer>(Which::All))
    hand->Enable(visible);
}

void AimMode::SetFishEye(bool on) const {
  constexpr float size = 0.5f;
  if (m_subResolution) on ? m_subResolution->SetFishEyeSize(size) : m_subResolution->SetToDefaultFisheye();
}

}  // namespace game
