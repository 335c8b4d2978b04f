// A gun points at what it hits, in everybody's hands and in every pose.
#include "engine/audio/Recording.h"
#include "engine/audio/Sounds.h"
#include "game/audio/AudioHelper.h"
#include "game/audio/SoundTrigger.h"
#include "game/player/PlayerController.h"
#include "game/player/movement/TestMover.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/AnimatorEvents.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "game/weapons/guns/TestGun.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

enum class Stance { Standing, Walking, Aiming };
constexpr Stance Stances[] = {Stance::Standing, Stance::Walking, Stance::Aiming};
constexpr float Distances[] = {8, 15, 25};

std::vector<std::string> AllGuns() {
  std::vector<std::string> guns;
  for (const ServerWeaponContainer& gun : WeaponConfigs().All())
    if (gun.Type() != "Melee") guns.push_back(gun.ResourceName());
  return guns;
}

struct OwnGuns : GunTest {
  OwnGuns() : GunTest(", " + MovingPlayer()) {}
};

TEST_F(OwnGuns, HitWhatIsUnderTheCrosshair) {
  SceneObject& victim = battle.opponent->Object();
  victim.Add<CapsuleCollider>().height = 1.8f;
  for (const std::string& sid : AllGuns()) {
    for (const Stance stance : Stances) {
      for (const float distance : Distances) {
        Shooter& me = Hold(sid);
        me.gun->ChangeStateAim(stance == Stance::Aiming, /*force=*/true);
        battle.me->Object().SetPosition({0, 0.9f, 0});
        victim.SetPosition({0, 0.9f, distance});
        battle.input.move = {stance == Stance::Walking ? 1 : 0, 0};
        battle.scene.Run(0.5);
        victim.SetPosition(battle.me->Object().Position() + Vec3(0, 0, distance));
        battle.opponent->hits.clear();
        const bool flies = me.gun->Preset().projectileType == ProjectileType::Rocket;
        const bool isInReach = flies || distance <= me.gun->EquippedWeaponData().ServerContainer.MaxDistance();
        me.gun->Object().Call("Uncover");
        me.gun->IsPressFire(true);
        battle.scene.RunUntil(
            [&] {
              me.gun->UpdateCycle({.ray = LookAtBody()});
              if (me.gun->Preset().shots == ShootingMode::Single) me.gun->IsClickFire(LookAtBody());
              return !battle.opponent->hits.empty();
            },
            2);
        EXPECT_TRUE(!battle.opponent->hits.empty() || !isInReach) << sid << " " << EnumName(stance) << " " << distance;
        me.gun->Object().DestroyNow();
        me.Destroy();
      }
    }
  }
}

// Lets one more player come into the battle for each gun, and hold it.
struct OthersGuns : testing::Test {
  int id = 200002;

  PlayerController& SeeEnter(const std::string& sid) {
    game::PlayerInitializationData data;
    data.PlayerName = data.sUserId = "Zoe";
    data.Team = "red";
    data.SkinConfiguration = battle.me->data.SkinConfiguration;
    data.Weapons = TestEquipment::Selected();
    data.Weapons.MainWeapons[0].ServerContainer = *WeaponConfigs().Find(sid);
    battle.room.other.Spawn({++id}, false, "PlayerRepresent", {PlayerCreationData{.IsPlayer = true}.Serialize()});
    battle.room.other.Call(id, To::AllKept, "InitRPC", {data.Serialize()});
    EXPECT_TRUE(battle.scene.RunUntil([this] { return bool(NetObject::Find(id)); }));
    auto& zoe = *NetObject::Find(id)->Object().Find<PlayerController>();
    EXPECT_TRUE(battle.scene.RunUntil([&] { return zoe.IsInitialized(); }));
    battle.scene.Run(1);
    return zoe;
  }

  TestBattle battle;
};

TEST_F(OthersGuns, AreHeardEachWithItsOwnSound) {
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  battle.scene.Frames(2);
  AudioHelper::changeMusicVolume(0);
  PlayerController& zoe = SeeEnter("S1_Rifle");
  const auto isHeard = [&](const char* what) {
    const Recording recording;
    zoe.AnimationEventsController()->Object().Call(what, "Weapon/Fire");
    battle.scene.Run(0.3);
    return std::ranges::max(recording.Samples()) > 0.01f;
  };
  EXPECT_FALSE(isHeard("Nothing"));
  EXPECT_TRUE(isHeard("FootDustPlay")) << "one hears others come";
  battle.scene.Run(1);
  zoe.Object().FindChild("Feet")->Find<SoundTrigger>()->OnTriggerEntered.Raise("Water");
  EXPECT_TRUE(isHeard("FootDustPlay")) << "also through a river";
  EXPECT_TRUE(isHeard("MakeSound"));
  battle.scene.Run(1);
  Sounds::RemoveGroup("Rifle");
  EXPECT_FALSE(isHeard("MakeSound"));
  ByteWriter state;
  state.Put(true, std::uint8_t{1}, WeaponInternalType::Main);
  ByteReader told(state.Written());
  dynamic_cast<NetState&>(*zoe.PlayerWeaponController()).ReadState(told);
  EXPECT_TRUE(isHeard("MakeSound")) << "the sniper's rifle, which she had when one came";
}

TEST_F(OthersGuns, PointAtTheirVictim) {
  const Vec3 chest = battle.me->CharacterInfo()->bodyPoint->Position();
  for (const std::string& sid : AllGuns()) {
    PlayerController& zoe = SeeEnter(sid);
    auto& view = *zoe.Object().Find<PhotonTransformViewCustom>();
    const auto& gun = dynamic_cast<WeaponController&>(*zoe.PlayerWeaponController()->CurrentWeapon());
    for (const Stance stance : Stances) {
      for (const float distance : Distances) {
        const float height = distance / 4;  // metres: Zoe stands on a roof
        zoe.Object().SetPosition({0, 0.9f + height, distance});
        const Vec3 eyes{0, 1.65f + height, distance}, way = chest - eyes;
        zoe.AnimationSyncController()->AnimateAim(stance == Stance::Aiming);
        float worst = 0;
        for (int frame = 0; frame < 180; ++frame) {
          view.HorizontalLookAngle = 180;
          view.VerticalLookAngle = glm::degrees(std::atan2(way.y, -way.z));
          zoe.Object().Find<IMoveSync>()->SetTargetSpeedStraight(stance == Stance::Walking ? 0.35f : 0);
          if (frame >= 120 && frame % 20 == 0) zoe.PlayerWeaponController()->CurrentWeapon()->IsClickFire();
          battle.scene.Frames();
          const SceneObject& muzzle = *gun.Info().tracerPoint;
          if (frame >= 120) worst = std::max(worst, Angle(muzzle.Forward(), chest - muzzle.Position()));
        }
        EXPECT_LT(worst, 3) << sid << " " << EnumName(stance) << " " << distance;
      }
    }
    zoe.Object().DestroyNow();
    battle.scene.Frames(3);
  }
}

}  // namespace
}  // namespace game
