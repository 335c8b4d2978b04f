#pragma once
#include "game/data/weapons/WeaponControllerContainers.h"
#include "game/player/IGamePlayerController.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/firstperson/CurveEvaluator.h"
#include "game/weapons/firstperson/UFPSCustomCharacterBehaviour.h"

namespace game {

struct IInputController;
struct ShotFired;

// Lets the weapon in one's own hands lag behind the view, lean into a step and tilt in a fall, and brings its sight
// before the eye.
class UFPSCustomWeaponController final : public UFPSCustomCharacterBehaviour {
 public:
  void OnGrounded(float) override { m_fall.Restart(); }
  void OnExplosion(float) override {}

  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = UFPSCustomWeaponController;
    field(Names<&T::m_data, &T::m_aimPivot, &T::m_cameraToMatch, &T::m_rotationTransformOffset>);
  }

 private:
  struct Sway {  // degrees
    float horizontal = 0, vertical = 0, roll = 0;
    float lean = 0, leanYaw = 0;  // into a step to the side
  };
  struct Offsets {
    Vec3 position{0}, pivot{0}, rotation{0};
  };

  Routine Start();
  const UFPSWeaponControllerContainer& Data() const;  // the weapon's own, or the one for all
  Ref<IWeaponController> Weapon() const;
  bool IsAiming() const;

  void UpdateAim();
  float FallTilt();
  void UpdateSway();
  Offsets OffsetsOfWeapon() const;
  void Place();
  void BringSightToEye(Vec3 kick);
  void ResetAiming();
  void OnShot(const ShotFired& shot);

  Ref<UFPSWeaponControllerContainer> m_data;
  Ref<SceneObject> m_aimPivot, m_cameraToMatch, m_rotationTransformOffset;

  Ref<IGamePlayerController> m_player;
  Ref<IInputController> m_input;
  bool m_initialized = false;
  Vec3 m_defaultPosition{0}, m_pivotPosition{0};

  CurveEvaluator m_fall, m_shot;
  Vec3 m_lastLooking{0};
  Sway m_sway;
  bool m_isReturning = false;  // to the middle
  double m_returnTime = 0;     // from when on it does
  float m_fallingTime = 0;
  float m_aimWeight = 0, m_shootWeight = 0;
  bool m_proceduralAiming = false;  // lasts until a scope's picture has gone
  float m_aimTimeout = 0;
};

}  // namespace game
