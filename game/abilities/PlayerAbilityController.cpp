#include "engine/net/NetObject.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/data/abilities/WeaponActiveAbility.h"
#include "game/foundation/ControllersManager.h"
#include "game/input/IInputController.h"
#include "game/meta/PlayerModel.h"
#include "game/player/PlayerComponent.h"
#include "game/player/records/LocalPlayerData.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/PlayerWeaponFactory.h"

namespace game {
namespace {

// The slot for a player's ability. The local player's ability works, everybody else's is only to be looked at.
class PlayerAbilityController final : public PlayerComponent,
                                      public NetCalls,
                                      public IPlayerAbilityController,
                                      public ISnapshotRestoreable {
 public:
  Ref<IActiveAbilityController> ActiveAbility() const override { return m_activeAbility; }

  void OnPlayerInitialized() override {
    if (m_activeAbility) m_activeAbility->Object().Destroy();
    Player().IsCurrentPlayer() ? SetupOwn() : SetupForOthers();
  }

  void OnPlayerUnInitialized() override {
    if (const auto input = FindController<IInputController>())
      input->eAbility -= {this, &PlayerAbilityController::OnAbilityHandler};
  }

  void ListCalls(Calls& calls) override {
    calls.On<From::Controller, &PlayerAbilityController::OnCurrentAbilityStartedRPC,
             &PlayerAbilityController::OnCurrentAbilityEndedRPC>();
  }

  void Save(LocalPlayerSnapshot& snapshot) const override {
    if (m_activeAbility) snapshot.AbilityPoints = m_activeAbility->CurrentCollectedPoints();
  }

  void Restore(const LocalPlayerSnapshot& snapshot) override {
    if (m_activeAbility) m_activeAbility->SetCurrentPoints(snapshot.AbilityPoints);
  }
  bool OutlastsDeath() const override { return true; }

 private:
  IGamePlayerController& Player() const { return dynamic_cast<IGamePlayerController&>(*Controller()); }

  void SetupOwn() {
    m_activeAbility = Create({.parent = Player().CameraInfo()->weaponView, .isFirstPerson = true});
    if (!m_activeAbility) return;
    m_activeAbility->Init(Player());
    m_activeAbility->AbilityStarted += {this, &PlayerAbilityController::OnStartAbility};
    m_activeAbility->AbilityFinished += {this, &PlayerAbilityController::OnEndAbility};
    m_activeAbility->AbilityPointsUpdated += {this, &PlayerAbilityController::OnPointsUpdated};
    Player().LocalPlayerStartDying += {this, [this](const PlayerDeathEventData&) { UpdateActiveAbility(); }};
    Player().LocalPlayerRespawned += {this, [this](IGamePlayerController&) { UpdateActiveAbility(); }};
    if (const auto input = FindController<IInputController>())
      input->eAbility += {this, &PlayerAbilityController::OnAbilityHandler};
    UpdateActiveAbility();
  }

  void SetupForOthers() {
    const Hand hand{.parent = Player().CharacterInfo()->weaponParentTPS};
    m_activeAbility = Create(hand);
    if (!m_activeAbility) return;
    if (const auto* held = dynamic_cast<const WeaponActiveAbility*>(&m_activeAbility->Preset()))
      PlayerWeaponFactory::PlaceWeaponToHolder(m_activeAbility->Object(),
                                               {hand.parent, held->positionTPS, held->rotationTPS});
    m_activeAbility->Object().SetActive(false);
  }

  // Null: the equipped ability can't be made, and the slot stays empty.
  Ref<ActiveAbilityController> Create(const Hand& hand) const {
    const AbilityModel& equipped = Player().CurrentPlayerModel()->Weapons.ActiveAbility;
    if (!equipped.Preset()) return nullptr;  // another client may name an unknown ability
    const Ref<SceneObject> made = PlayerWeaponFactory::CreateActiveAbility(equipped.Id, hand);
    const Ref<ActiveAbilityController> ability = made ? made->Find<ActiveAbilityController>() : nullptr;
    if (made && !ability) made->Destroy();
    return ability;
  }

  void OnAbilityHandler(bool isPress) {
    const Ref<IPlayerWeaponController> weapons = Player().PlayerWeaponController();
    const bool isStabbing = weapons && weapons->CurrentUseWeapon() == WeaponInternalType::Melee;
    const bool isStunned = isPress && Player().IsStunned();  // a stunned player can still release the button
    if (m_activeAbility && !isStabbing && !isStunned) m_activeAbility->OnPressAbility(isPress);
  }

  void OnStartAbility() { Player().View()->Call<&PlayerAbilityController::OnCurrentAbilityStartedRPC>(To::Others); }

  void OnEndAbility() { Player().View()->Call<&PlayerAbilityController::OnCurrentAbilityEndedRPC>(To::Others); }

  void OnPointsUpdated() { ActiveAbilityPointsUpdated.Raise(*m_activeAbility); }

  void UpdateActiveAbility() {
    if (!m_activeAbility) return;
    m_activeAbility->Reset();
    ActiveAbilityUpdated.Raise(*m_activeAbility);
    ActiveAbilityPointsUpdated.Raise(*m_activeAbility);
  }

  void OnCurrentAbilityStartedRPC() {
    if (m_activeAbility) m_activeAbility->OnStartedRemotely();
  }

  void OnCurrentAbilityEndedRPC() {
    if (m_activeAbility) m_activeAbility->OnEndedRempotely();
  }

  Ref<ActiveAbilityController> m_activeAbility;
};

const Registered<PlayerAbilityController> registered;

}  // namespace
}  // namespace game
