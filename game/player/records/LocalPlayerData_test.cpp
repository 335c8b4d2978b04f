#include "game/player/records/LocalPlayerData.h"

#include "engine/assets/Json.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/battle/score/IPointsController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/player/PlayerController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/session/DisconnectCause.h"
#include "game/session/IConnectionController.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

// The local player with all components that it has in the game.
struct Snapshots : testing::Test {
  Snapshots() {
    Resources::Load<PlayerContainer>("Data/PlayerContainer")->maxHp = 1000;
    Resources::Load<PlayerContainer>("Data/PlayerContainer")->maxArmor = 500;
    EXPECT_TRUE(Profile().Restore(R"({ "id": "1", "pbi": { "st": 0,
        "sk": { "mh": "HeadM1", "mb": "BodyM1", "mhl": "", "fh": "", "fb": "", "fhl": "" } },
        "m": {}, "w0": {}, "w1": {}, "pp": [], "di": {}, "r": {}, "wl": [] })"));
    const Bytes creation = PlayerCreationData{.IsPlayer = true}.Serialize();
    player = NetObject::Create("PlayerRepresent", {3, 0.9f, 0}, {1, 0, 0, 0}, {creation})->Find<PlayerController>();
    player->Init({.PlayerName = "Max", .sUserId = "Max", .Team = "blue", .Weapons = TestEquipment::Selected()});
    EXPECT_TRUE(battle.scene.RunUntil([this] { return player->IsInitialized(); }, 5));
  }

  // Brings the player into a state in which every number of a snapshot differs from those in any other state.
  void Stand(int state) {
    IPlayerWeaponController& weapons = *player->PlayerWeaponController();
    weapons.TrySelectMainWeapon(state % 2);
    battle.scene.Run(2);
    for (const Ref<IWeaponController>& gun : weapons.MainWeapons())
      gun->RestoreFormSnapshot({.CurrentClipAmmo = state, .CurrentAmmo = 10 + state});
    dynamic_cast<ActiveAbilityController&>(*player->PlayerAbilityController()->ActiveAbility())
        .SetCurrentPoints(float(10 * state));
    player->CameraInfo()->cameraHolder->SetRotation(FromEuler({0, float(20 * state), 0}));
    player->Object().SetPosition({float(state), 0.9f, float(-state)});
    player->SetHealthAndArmor(100 * state, 10 * state);
    StatPlayer& row = player->PointsController()->StatInfo();
    row.points = std::int16_t(state);
    row.kills = row.assists = row.deaths = std::uint8_t(state);
  }
  LocalPlayerSnapshot Save() {
    LocalPlayerData::SavePlayerSnapshot(*player);
    return *LocalPlayerData::GetLocalPlayerSnapshot();
  }

  TestBattle battle;
  Ref<PlayerController> player;
};

TEST_F(Snapshots, GiveBackAllThatTheyKeep) {
  Stand(3);
  const std::string saved = WriteJson(Save());
  const Json kept = *ParseJson(saved), nothing = *ParseJson(WriteJson(LocalPlayerSnapshot()));
  for (const auto& [name, value] : kept.items()) EXPECT_NE(value, nothing[name]) << name;
  Stand(2);
  LocalPlayerData::RestoreFromCurrnetSnapshot(*player, /*deleteSnapshot=*/false);
  EXPECT_EQ(WriteJson(Save()), saved);
}

TEST_F(Snapshots, GiveWhoeverWasDeadHisScoreInANewLife) {
  Stand(3);
  player->SetHealthAndArmor(0, 0);
  FindController<IConnectionController>()->OnDisconnected.Raise(DisconnectCause::Exception, nullptr, false);
  player->TryRespawnLocalPlayer();
  Stand(2);
  LocalPlayerData::RestoreFromCurrnetSnapshot(*player, /*deleteSnapshot=*/false);
  const LocalPlayerSnapshot now = Save();
  EXPECT_EQ(std::tuple(now.Kills, now.Score, now.Assists, now.AbilityPoints), std::tuple(3, 3, 3, 30.0f));
  EXPECT_EQ(std::tuple(now.Health, now.Position.x, now.CurrentWeaponAmmo.at(0).CurrentClipAmmo), std::tuple(200, 2, 2));
}

}  // namespace
}  // namespace game
