#include "game/weapons/PlayerWeaponController.h"

#include <algorithm>

#include "game/abilities/IPlayerAbilityController.h"
#include "game/data/abilities/WeaponActiveAbility.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/weapons/guns/WeaponController.h"
#include "game/weapons/hands/LocalHands.h"
#include "game/weapons/hands/RemoteHands.h"

namespace game {

PlayerWeaponController::PlayerWeaponController() = default;
PlayerWeaponController::~PlayerWeaponController() = default;

Routine PlayerWeaponController::InitializationImpl() {
  m_player = Object().Find<IGamePlayerController>();
  const bool isMine = m_player->IsCurrentPlayer();
  const Ref<SceneObject> parent =
      isMine ? m_player->CameraInfo()->weaponView : m_player->CharacterInfo()->weaponParentTPS;
  CreateWeapons(parent, isMine);
  co_await until([this] { return m_awaited == 0; });
  if (isMine) {
    m_local = std::make_unique<LocalHands>(*this, m_arms, *this);
    ControllersManager::Instance().AddController(this);
    ChangeNoDamageState(false, {});
    for (const Ref<IWeaponController>& weapon : m_arms.mainWeapons)
      if (weapon) weapon->EmulateHitToAwodSpikes();
  } else {
    m_remote = std::make_unique<RemoteHands>(*this, m_arms, *this);
  }
}

// The slot of a weapon that can't be made stays empty.
void PlayerWeaponController::CreateWeapons(Ref<SceneObject> parent, bool isMine) {
  Hand hand{.parent = parent, .isFirstPerson = isMine};
  Hand knifeHand = hand;
  if (!isMine) {
    hand.position = m_tpsWeaponPosition;
    hand.rotation = m_tpsWeaponRotation;
    knifeHand.position = m_meleeWeaponResourceName.Position;
    knifeHand.rotation = m_meleeWeaponResourceName.Rotation;
  }
  const SelectedWeaponsAndAbilities& equipped = m_player->CurrentPlayerModel()->Weapons;
  m_arms.mainWeapons.resize(equipped.MainWeapons.size());
  m_awaited = int(equipped.MainWeapons.size()) + 1;
  for (std::size_t slot = 0; slot < equipped.MainWeapons.size(); ++slot) {
    PlayerWeaponFactory::CreateMainWeapon(
        equipped.MainWeapons[slot], hand,
        By(this, [this, slot](Ref<SceneObject> made) { OnMainWeaponCreated(slot, made); }));
  }
  PlayerWeaponFactory::CreateWeapon(equipped.MeleeWeapon.ResourceName, knifeHand,
                                    {this, &PlayerWeaponController::OnKnifeCreated});
}

void PlayerWeaponController::OnMainWeaponCreated(std::size_t slot, Ref<SceneObject> made) {
  --m_awaited;
  const MainWeaponModel& equipped = m_player->CurrentPlayerModel()->Weapons.MainWeapons[slot];
  const Ref<IWeaponController> weapon = made ? made->Find<IWeaponController>() : nullptr;
  if (made && !weapon) CinderLog::LogError("Unable to get component WeaponController");
  if (!weapon || !equipped.Preset())
    return CinderLog::LogError("Unable to create weapon {0}", equipped.ServerContainer.ResourceName());
  weapon->Init(*this, WeaponSlotType(slot), equipped);
  weapon->DeactivateWeapon(true);
  m_arms.mainWeapons[slot] = weapon;
}

void PlayerWeaponController::OnKnifeCreated(Ref<SceneObject> made) {
  --m_awaited;
  if (made) m_arms.knife = made->Find<MeleeWeaponController>();
  if (!m_arms.knife) return CinderLog::LogError("Unable to create melee weapon object");
  made->SetActive(false);
  m_player->InvisibilityChanged += By(this, [this, made](bool on) { ShowInvisibility(*m_player, *made, on); });
}

void PlayerWeaponController::OnPlayerInitialized() {
  if (!m_local) return;
  m_local->SetupActiveAbility();
  UpdateManager::Instance().UpdateEvt += {this, &PlayerWeaponController::UpdateNonBeh};
}

void PlayerWeaponController::OnPlayerUnInitialized() {
  UpdateManager::Instance().UpdateEvt -= {this, &PlayerWeaponController::UpdateNonBeh};
}

void PlayerWeaponController::UpdateNonBeh() {
  if (PlayerInitialized()) m_local->Update();
}

bool PlayerWeaponController::IsAimOnEnemy() const { return m_local && m_local->Crosshair().IsAimOnEnemy(); }
float PlayerWeaponController::Dist() const { return m_local ? m_local->Crosshair().Dist() : 0; }
float PlayerWeaponController::TotalSpread() const { return m_local ? m_local->TotalSpread() : 0; }

void PlayerWeaponController::TrySelectMainWeapon(int slot) {
  if (m_local) m_local->TrySelectMainWeapon(slot);
}

void PlayerWeaponController::ChangeNoDamageState(bool isActive, Color newColor) {
  if (!m_local) return;
  for (const auto& renderer : m_player->CameraInfo()->fpvRoot->FindAllInChildren<RendererManager>(Which::All))
    ColorNoDamage(*renderer, isActive, newColor);
  if (m_arms.current) m_arms.current->ChangeStateViewNoDamage(isActive, newColor);
}

Ref<SceneObject> PlayerWeaponController::GetWeaponObject(std::string_view prefabName) const {
  for (const Ref<IWeaponController>& weapon : m_arms.mainWeapons) {
    if (weapon && weapon->Preset().prefabName == prefabName) return weapon->Object();
  }
  const auto slot = m_player->PlayerAbilityController();
  const Ref<IActiveAbilityController> ability = slot ? slot->ActiveAbility() : nullptr;
  if (ability && ability->Preset().presetId == prefabName &&
      dynamic_cast<const WeaponActiveAbility*>(&ability->Preset()))
    return ability->Object();
  const bool isKnife = m_arms.knife && m_player->CurrentPlayerModel()->Weapons.MeleeWeapon.ResourceName == prefabName;
  return isKnife ? Ref(m_arms.knife->Object()) : nullptr;
}

void PlayerWeaponController::Save(LocalPlayerSnapshot& snapshot) const {
  snapshot.CurrentMainWeaponIndex = m_arms.selectedSlot;
  snapshot.CurrentWeaponAmmo.clear();
  for (const Ref<IWeaponController>& weapon : m_arms.mainWeapons) {
    LocalPlayerSnapshot::PlayerWeaponInfo& info = snapshot.CurrentWeaponAmmo.emplace_back();
    if (weapon) info = {weapon->CurrentClipAmmo(), weapon->CurrentAmmo()};
  }
}

// The snapshot may lack some weapons: those keep their rounds.
void PlayerWeaponController::Restore(const LocalPlayerSnapshot& snapshot) {
  const std::size_t count = std::min(snapshot.CurrentWeaponAmmo.size(), m_arms.mainWeapons.size());
  for (std::size_t slot = 0; slot < count; ++slot) {
    if (m_arms.mainWeapons[slot]) m_arms.mainWeapons[slot]->RestoreFormSnapshot(snapshot.CurrentWeaponAmmo[slot]);
  }
  if (m_local) m_local->SelectMainWeapon(snapshot.CurrentMainWeaponIndex);
}

void PlayerWeaponController::WriteState(ByteWriter& to) {
  constexpr std::uint8_t none = 255;
  to.Put(PlayerInitialized());
  if (!PlayerInitialized()) return;
  to.Put(m_arms.inUse == WeaponInternalType::None ? none : std::uint8_t(m_arms.selectedSlot));
  to.Put(m_arms.inUse);
}

void PlayerWeaponController::ReadState(ByteReader& from) {
  if (!from.Get<bool>()) return;
  const int slot = from.Get<std::uint8_t>();
  const auto inUse = from.Get<WeaponInternalType>();
  if (!from.Ok() || !PlayerInitialized() || !m_remote) return;
  m_remote->TryUpdateRemoteWeaponState(slot, inUse, !std::exchange(m_wasShown, true));
}

void PlayerWeaponController::ListCalls(Calls& calls) {
  using T = PlayerWeaponController;
  calls.On<From::Controller, &T::OnShowTracer, &T::OnShowTracerPlayer, &T::OnShowFireEffect, &T::OnShowFirePushEffect,
           &T::OnHideFirePushEffect, &T::ReloadRPC>();
}

void PlayerWeaponController::OnShowTracer(float x, float y, float z, float xNormal, float yNormal, float zNormal,
                                          WeaponDecalType decalType, bool isHead, std::int32_t targetPlayerViewID) {
  if (!m_remote) return;
  const Ref<NetObject> target = NetObject::Find(targetPlayerViewID);
  if (targetPlayerViewID != 0 && !target) return m_remote->ShowFire();  // without the victim the shot's end is unknown
  m_remote->ShowShot({.position = {x, y, z}, .direction = {xNormal, yNormal, zNormal}, .decalType = decalType}, target,
                     isHead);
}

void PlayerWeaponController::OnShowTracerPlayer(bool isHead, std::int32_t targetPlayerViewID) {
  const Ref<NetObject> target = NetObject::Find(targetPlayerViewID);
  if (!m_remote) return;
  if (!target || !target->Object().Find<IGamePlayerController>()) return m_remote->ShowFire();
  m_remote->ShowShot({.decalType = isHead ? WeaponDecalType::EnemyCritical : WeaponDecalType::Enemy}, target, isHead);
}

void PlayerWeaponController::OnShowFireEffect() {
  if (m_remote) m_remote->ShowFire();
}
void PlayerWeaponController::OnShowFirePushEffect() {
  if (m_remote) m_remote->HoldFire(true);
}
void PlayerWeaponController::OnHideFirePushEffect() {
  if (m_remote) m_remote->HoldFire(false);
}

void PlayerWeaponController::ReloadRPC() {
  if (m_remote) m_remote->Load();
}

static const Registered<PlayerWeaponController> registered;

}  // namespace game
