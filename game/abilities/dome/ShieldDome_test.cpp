#include "engine/physics/Body.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/player/PlayerTags.h"
#include "game/player/records/RoomPlayerFlags.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

constexpr const char* Template = "Abilities/Objects/Dome";

struct ShieldDomeTest : testing::Test {
  // The opponent's client makes a dome around the opponent, ten metres in front of me.
  Ref<SceneObject> SeeTheirs() {
    constexpr int Id = 200050;
    battle.room.other.Spawn({Id}, false, Template, {3.0f, 100.0f, 2.0f, false});
    battle.room.Heard();
    NetObject::Find(Id)->Object().SetPosition(battle.opponent->Object().Position());
    return NetObject::Find(Id)->Object();
  }
  static bool IsRed(const SceneObject& dome) {
    const auto color = dome.Find<Renderer>()->FirstMaterial()->Get<Vec4>("_Color");
    return color.x > color.z;
  }
  static float WearOf(const SceneObject& dome) { return dome.Find<Renderer>()->FirstMaterial()->Get<float>("_Clip"); }
  std::optional<RayHit> AimAhead() {
    return Physics::Cast({battle.me->CameraInfo()->cameraTransform->Position(), {0, 0, 1}}, 50,
                         Layers::GetLayerMasks({"Shootable"}));
  }

  TestBattle battle{R"("PlayerWeaponController": {})"};
};

TEST_F(ShieldDomeTest, OfAnOpponentStopsMyShots) {
  const Ref<SceneObject> dome = SeeTheirs();
  EXPECT_EQ(dome->tag, PlayerTags::ENEMY_SHIELD);
  EXPECT_TRUE(IsRed(*dome));
  ASSERT_TRUE(AimAhead());
  EXPECT_EQ(&AimAhead()->Object(), dome.Get());
  battle.me->PlayerWeaponController()->SendShootInfo({.position = AimAhead()->point, .hitTransform = dome});
  battle.scene.Frames();
  EXPECT_NE(dome->Find<Renderer>()->FirstMaterial()->Get<float>("_HitPush"), 0) << "one sees where";

  PhotonMessages::SendDamageMessage(*dome->Find<NetObject>(), To::All, {.damage = 1000});
  battle.scene.Run(1);
  EXPECT_TRUE(dome) << "its owner decides";
  battle.scene.Run(1.1);
  ASSERT_TRUE(AimAhead());
  EXPECT_NE(&AimAhead()->Object(), dome.Get()) << "its time is over, though its owner says nothing";
}

// Grenades and other thrown things fly through every dome.
TEST_F(ShieldDomeTest, IsNothingToWhatIsThrown) {
  NetObject::Create(Template, {0, 0, 0}, {1, 0, 0, 0}, {3.0f, 100.0f, 10.0f, false});
  SeeTheirs();
  const Ref<SceneObject> grenade = NetObject::Create("Abilities/Objects/HealingGrenade", {0, 1.2f, 0.5f}, {1, 0, 0, 0});
  grenade->Find<Body>()->kinematic = false;
  grenade->Find<Body>()->SetVelocity({0, 1, 25});
  battle.scene.Run(0.8);
  ASSERT_TRUE(grenade);
  EXPECT_GT(grenade->Position().z, 14);
}

TEST_F(ShieldDomeTest, LooksAsWornToOthersAsItIs) {
  const Ref<SceneObject> theirs = SeeTheirs(),
                         mine = NetObject::Create(Template, {0, 0, 5}, {1, 0, 0, 0}, {3.0f, 100.0f, 2.0f, false});
  mine->Find<IDamageReceiver>()->AddDamageFrom({.damage = 60});
  ByteWriter state;
  mine->Find<NetState>()->WriteState(state);
  ByteReader told(state.Written());
  theirs->Find<NetState>()->ReadState(told);
  EXPECT_GT(WearOf(*mine), 0);
  EXPECT_EQ(WearOf(*theirs), WearOf(*mine));
}

TEST_F(ShieldDomeTest, OfAFriendIsOneAlsoForWhoComesLater) {
  PlayerTeamExtention::SetTeam(battle.opponent->model->Team);
  battle.hub.RemovePlayer(*battle.opponent->model);
  const Ref<SceneObject> dome = SeeTheirs();
  battle.hub.AddNewPlayer(*battle.opponent->model);
  battle.scene.Run(1);
  EXPECT_EQ(dome->tag, PlayerTags::FRIEND);
  EXPECT_FALSE(IsRed(*dome));
}

TEST_F(ShieldDomeTest, OfMineLetsMyShotsOutUntilItsEnd) {
  const auto put = [&](float lifetime) {
    return NetObject::Create(Template, {0, 0, 5}, {1, 0, 0, 0}, {2.0f, 100.0f, lifetime, false})
        ->Find<IDamageReceiver>();
  };
  const Ref<IDamageReceiver> dome = put(1);
  ASSERT_TRUE(AimAhead());
  EXPECT_EQ(&AimAhead()->Object().Root(), &battle.opponent->Object());
  dome->AddDamageFrom({.damage = 40});
  EXPECT_TRUE(dome);
  battle.scene.Run(0.9);
  EXPECT_GT(WearOf(*Scenes::FindNamed("Dome")), 0.6f) << "it dissolves";
  battle.scene.Run(0.2);
  EXPECT_FALSE(dome);

  const Ref<IDamageReceiver> other = put(10);
  const Actor theirs = battle.opponent->View()->Owner();
  battle.opponent->model->Weapons.MainWeapons.pop_back();  // takes away the sniper's rifle, and leaves one gun
  other->AddDamageFrom({.damage = 30'000, .slot = WeaponSlotType::MainSecondary, .sender = theirs, .isOwnWord = true});
  battle.scene.Frames(2);
  EXPECT_TRUE(other) << "by a weapon that he hasn't got";
  other->AddDamageFrom({.damage = 100, .sender = theirs, .isOwnWord = true});
  battle.scene.Frames(2);
  EXPECT_FALSE(other);
  EXPECT_NE(battle.room.Heard().find(Template), std::string::npos);
}

}  // namespace
}  // namespace game
