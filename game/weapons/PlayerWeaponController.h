#pragma once
#include <memory>

#include "engine/net/NetObject.h"
#include "game/player/PlayerComponent.h"
#include "game/player/records/LocalPlayerData.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/PlayerWeaponFactory.h"
#include "game/weapons/hands/Arms.h"

namespace game {

class LocalHands;
class RemoteHands;

// Makes the weapons of a player, and puts them into LocalHands or RemoteHands.
class PlayerWeaponController final : public PlayerComponent,
                                     public NetCalls,
                                     public NetState,
                                     public IPlayerWeaponController,
                                     public IReloads,
                                     public ISnapshotRestoreable {
 public:
  PlayerWeaponController();
  ~PlayerWeaponController() override;

  Ref<IGamePlayerController> PlayerController() const override { return m_player; }
  std::span<const Ref<IWeaponController>> MainWeapons() const override { return m_arms.mainWeapons; }
  Ref<IWeaponController> CurrentWeapon() const override { return m_arms.current; }
  WeaponInternalType CurrentUseWeapon() const override { return m_arms.inUse; }
  Ref<SceneObject> GetWeaponObject(std::string_view prefabName) const override;

  bool IsAimOnEnemy() const override;
  float Dist() const override;
  float TotalSpread() const override;
  void TrySelectMainWeapon(int slot) override;
  void SendShootInfo(const ShootInfo& info) override { GettedShootInfo.Raise(info); }
  void ChangeNoDamageState(bool isActive, Color newColor) override;

  void Save(LocalPlayerSnapshot& snapshot) const override;
  void Restore(const LocalPlayerSnapshot& snapshot) override;

  Routine InitializationImpl() override;
  void OnPlayerInitialized() override;
  void OnPlayerUnInitialized() override;
  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;
  void ListCalls(Calls& calls) override;

  // Calls from the player's own client about the weapon in hand.
  void OnShowTracer(float x, float y, float z, float xNormal, float yNormal, float zNormal, WeaponDecalType decalType,
                    bool isHead, std::int32_t targetPlayerViewID);
  void OnShowTracerPlayer(bool isHead, std::int32_t targetPlayerViewID);
  void OnShowFireEffect();
  void OnShowFirePushEffect();
  void OnHideFirePushEffect();
  void ReloadRPC() override;

  static void Fields(auto&& field) {
    using T = PlayerWeaponController;
    PlayerComponent::Fields(field);
    field(Names<&T::m_tpsWeaponPosition, &T::m_tpsWeaponRotation, &T::m_meleeWeaponResourceName>, Optional);
  }

 private:
  void CreateWeapons(Ref<SceneObject> parent, bool isMine);
  void OnMainWeaponCreated(std::size_t slot, Ref<SceneObject> made);
  void OnKnifeCreated(Ref<SceneObject> made);
  void UpdateNonBeh();

  // Where other players hold guns and knife, relative to the hand's bone. Rotations in degrees.
  Vec3 m_tpsWeaponPosition{0}, m_tpsWeaponRotation{0};
  WeaponNameWithPosition m_meleeWeaponResourceName;

  Ref<IGamePlayerController> m_player;
  Arms m_arms;
  int m_awaited = 0;                      // weapons that are still being made
  std::unique_ptr<LocalHands> m_local;    // null for all other players
  std::unique_ptr<RemoteHands> m_remote;  // null for the local player
  bool m_wasShown = false;                // whether the player's client has told which weapon is in use
};

}  // namespace game
