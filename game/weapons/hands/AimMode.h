#pragma once
#include <vector>

#include "game/weapons/IPlayerWeaponController.h"

namespace game {

struct ICameraFOVController;
struct IPlayerCameraController;
struct ISubResolutionRendering;

// What the camera shows, and how hands and weapon are drawn, while the local player aims through a sight or scope.
class AimMode {
 public:
  AimMode(IPlayerWeaponController& owner, Component& host);

  void AimHandler();           // called when the aim button is pressed
  void ChangeAim(bool aim);    // begins or ends aiming, which takes some time
  void DisableAimImmidiate();  // ends aiming at once, whatever is under way
  // Sets how the hands, and what they hold, are drawn.
  void ResetFovAndOffset(int fov, Vec3 offset);

 private:
  const WeaponContainer& Preset() const { return m_owner.CurrentWeapon()->Preset(); }
  void LookThroughSight(bool aim);
  void LookThroughScope(bool aim);
  Routine WaitActivateAim(bool aim, float timeWait);
  Routine ChangeHandMehsStateDelayed(bool visible, float timeWait);
  Routine ChecngeMeshFov(float target);
  void ChangeHandMehsState(bool visible) const;
  void SetFishEye(bool on) const;

  IPlayerWeaponController& m_owner;
  Component& m_host;
  Ref<ICameraFOVController> m_cameraFov;
  Ref<IPlayerCameraController> m_camera;
  Ref<ISubResolutionRendering> m_subResolution;
  RoutineHandle m_scope, m_hands, m_meshFov;
  float m_currentFov = 0;
};

}  // namespace game
