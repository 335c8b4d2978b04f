#pragma once
#include <vector>

#include "engine/assets/Package.h"
#include "engine/render/Camera.h"
#include "game/data/weapons/WeaponContainer.h"
#include "game/foundation/tools/Format.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/TestBattle.h"

namespace game {

// For tests: a player who holds one gun, whose shots never stray.
struct Shooter : Component, IPlayerWeaponController {
  Ref<IGamePlayerController> PlayerController() const override { return Object().Find<IGamePlayerController>(); }
  std::span<const Ref<IWeaponController>> MainWeapons() const override { return {&gun, 1}; }
  Ref<IWeaponController> CurrentWeapon() const override { return gun; }
  WeaponInternalType CurrentUseWeapon() const override { return WeaponInternalType::Main; }
  Ref<SceneObject> GetWeaponObject(std::string_view) const override { return gun->Object(); }
  bool IsAimOnEnemy() const override { return true; }
  float Dist() const override { return 0; }
  float TotalSpread() const override { return 0; }
  void TrySelectMainWeapon(int) override {}
  void SendShootInfo(const ShootInfo& info) override { marks.push_back(info); }
  void ChangeNoDamageState(bool, Color) override {}

  Ref<IWeaponController> gun;
  std::vector<ShootInfo> marks;
};

// For tests: guns of the catalogue in the hands of the local player, ten metres from an opponent.
struct GunTest : testing::Test {
  explicit GunTest(const std::string& more = "")
      : battle(R"("RuntimePlayerSkinController": { "_abilitySkinsContainer": "Data/AbilitySkinsContainer" })" + more) {
    battle.me->CharacterInfo()->EnableColliders(false);  // else the player would hit itself
    SceneObject::Copy(*Resources::Load<SceneObject>("Battle/Common")->FindChild("Pool"));
    battle.room.Heard();
  }

  Shooter& Hold(std::string_view sid, TestPlayer& player, const char* kind) {
    MainWeaponModel equipped;
    equipped.SkinId = skin;
    RemoteWeaponConfig numbers;
    EXPECT_TRUE(ReadJson(WeaponConfigs().Find(sid)->ToJSON(), numbers));
    numbers.damage += upgrade;
    numbers.clip += moreRounds;
    equipped.ServerContainer.ApplyConfig(numbers);
    const std::string path = Format("Weapons/{0}/{0}_{1}", sid, kind);
    SceneObject& object = SceneObject::Copy(*package->Load<SceneObject>(path), {.parent = player.Object()});
    auto& shooter = player.Object().Add<Shooter>();
    shooter.gun = object.Find<IWeaponController>();
    shooter.gun->Init(shooter, WeaponSlotType::MainPrimary, equipped);
    shooter.gun->ActivateWeapon();
    return shooter;
  }
  Shooter& Hold(std::string_view sid) { return Hold(sid, *battle.me, "FPS"); }

  // A ray from the local player's eye to a part of the opponent.
  Ray LookAt(const SceneObject& part) const {
    const Vec3 eye = battle.me->CameraInfo()->mainCamera->Object().Position();
    return {eye, Normalized(part.Position() - eye)};
  }
  Ray LookAtBody() const { return LookAt(*battle.opponent->CharacterInfo()->bodyPoint); }

  TestBattle battle;
  std::string skin;    // the skin of the next gun
  int upgrade = 0;     // what upgrades add to its damage
  int moreRounds = 0;  // what upgrades add to its clip
  const std::shared_ptr<Package> package = Package::Open("build/content/streaming/bundles/high/default/weapons.zip");
};

}  // namespace game
