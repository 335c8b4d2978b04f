#pragma once
#include <optional>

#include "game/foundation/TheGame.h"
#include "game/weapons/hands/AimMode.h"
#include "game/weapons/hands/Arms.h"
#include "game/weapons/hands/Crosshair.h"
#include "game/weapons/hands/MeleeController.h"
#include "game/weapons/hands/SpreadController.h"
#include "game/weapons/hands/Trigger.h"

namespace game {

struct IBattleModeController;
struct IBattleSceneController;
struct IInputController;

// The local player's hands: they do what the player's input asks for.
class LocalHands final : public Tracked {
 public:
  LocalHands(IPlayerWeaponController& owner, Arms& arms, Component& host);  // created once all weapons are made
  void SetupActiveAbility();                                                // called once the player is initialized
  void Update();                                                            // called in each frame

  void TrySelectMainWeapon(int slot);
  void SelectMainWeapon(int slot);

  const game::Crosshair& Crosshair() const { return m_crosshair; }
  float TotalSpread() const { return m_spread.TotalSpread(); }

 private:
  IGamePlayerController& Player() const { return *m_owner.PlayerController(); }
  SceneObject& CameraTransform() const;
  Ray CenterScreen() const;
  void ListenTo(IWeaponController& weapon);
  void ListenToFingers();
  void OnShot(IWeaponController& weapon);
  void ReloadingStarted(IWeaponController& weapon);
  void ReloadingStopped(IWeaponController& weapon, bool aborted, bool needAim);
  void ToggleAim();
  void UpdateSpread(const IWeaponController& weapon);
  bool HasTarget() const;  // the aim assist has found somebody

  Routine ChangeWeapon(Ref<IWeaponController> next);
  void FinalizeWeaponChanging(IWeaponController& weapon);
  void DrawGun();
  void NeedChangeWeaponHandler();
  bool CanAutoSelectWeapon(const IWeaponController& weapon) const;
  bool CheckCanChangeSniper(const IWeaponController& weapon) const;

  void StartDying();
  void Respawn();

  // Puts the gun away for the knife or the ability. TakeGunBack draws it again.
  void TakeInHands(WeaponInternalType what, int fov, Vec3 offset);
  void TakeGunBack();
  void UpdateMelee();
  void StabByItself();
  void OnStartAttackMelee();
  void OnHealStarted();
  void OnHealFinished();

  IPlayerWeaponController& m_owner;
  Arms& m_arms;
  Component& m_host;
  Ref<IBattleSceneController> m_hub;
  Ref<IBattleModeController> m_mode;
  Ref<IInputController> m_input;
  LazyInjection<IClientSettings> m_settings;
  bool m_wantsAim = true;  // aims again after a reload, unless the mouse button was released meanwhile
  game::Crosshair m_crosshair;
  Trigger m_trigger;
  AimMode m_aim;
  SpreadController m_spread;
  std::optional<MeleeController> m_melee;  // empty: the player has no knife
  bool m_canStab = false;
  double m_gunTaken = 0;                 // when the gun came back after a stab or an ability
  bool m_stabsByItself = false;          // during a stab that the player hasn't asked for
  std::optional<bool> m_awaitedAbility;  // its button was pressed during such a stab; true: and is still held
  RoutineHandle m_change;
};

}  // namespace game
