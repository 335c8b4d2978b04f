#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/IRadarInstance.h"
#include "game/player/PlayerStateController.h"
#include "game/player/movement/TestMover.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/IPlayerEffectController.h"
#include "game/presentation/PlayerEffectModel.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

using enum PlayerStateController::PlayerState;

// A player who can walk, and has one ability, which each test chooses by its id.
struct Oneself : testing::Test {
  struct Template {
    explicit Template(const std::string& id) {
      TestScene::Put(std::string("Abilities/ActiveAbilities/FPS/") + TestEquipment::Ability + ".prefab",
                     R"({"components": {")" + id + R"(Controller": {"_preset": "Abilities/ActiveAbilityPresets/)" + id +
                         R"("}}})");
    }
  };
  explicit Oneself(const std::string& id = "DashAbility")
      : moving(MovingPlayer()), m_template(id),
        battle(moving + R"(, "PlayerAbilityController": {}, "PlayerWeaponController": {}, "CameraFOVController": {},
            "AnimationSyncController": {}, "RadarInstance": {})") {
    me.PlayerAbilityController()->ActiveAbility()->AbilityFinished += [this] { ++finished; };
    battle.opponent->Object().SetPosition({20, 0.9f, 0});  // out of the way
    battle.scene.Run(1);
    me.Story();
  }
  void Press() {
    auto& ability = dynamic_cast<ActiveAbilityController&>(*me.PlayerAbilityController()->ActiveAbility());
    ability.SetCurrentPoints(float(ability.Preset().PointsToUse));
    battle.input.eAbility.Raise(true);
  }
  float Speed() {  // after a second of running
    battle.input.move = {0, 1};
    battle.scene.Run(1);
    return me.PlayerMoveController()->Velocity().z;
  }

  const std::string moving;
  Template m_template;
  TestBattle battle;
  TestPlayer& me = *battle.me;
  int finished = 0;
};

struct Dashes : Oneself {
  float Way() const { return glm::distance(me.Object().Position(), start); }
  void RunToTheEnd() {
    start = me.Object().Position();
    Press();
    const auto isOver = [this] {
      widest = std::max(widest, battle.me->CameraInfo()->mainCamera->fieldOfView);
      return finished > 0;
    };
    battle.scene.RunUntil(isOver, 1);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(me.StateController()->CurrentState(), Idle);
  }
  Vec3 start{0};
  const float sees = battle.me->CameraInfo()->mainCamera->fieldOfView;
  float widest = 0;
};

TEST_F(Dashes, EndAfterTheirWay) {
  battle.room.Heard();
  RunToTheEnd();
  EXPECT_NEAR(Way(), 6, 0.5f);
  EXPECT_GT(widest, sees + 5) << "one's view widens";
  EXPECT_NE(battle.room.Heard().find("AnimateDash (0)"), std::string::npos) << "also for others";
}

TEST_F(Dashes, AreEquallyLongAtEveryFrameRate) {
  float usual = 0;
  for (const Pace& pace : Paces) {
    battle.scene.Run(1);
    start = me.Object().Position();
    Press();
    pace.Run(0.6);
    if (usual == 0) usual = Way();
    EXPECT_NEAR(Way(), usual, usual * 0.04f) << pace.rate << (pace.hasHitch ? " with a hitch" : "");
  }
}

TEST_F(Dashes, EndAtAWall) {
  SceneObject& wall = SceneObject::Create("Wall");
  wall.layer = Layers::Index("PlayerCollisionLayer");
  wall.Add<BoxCollider>().size = {10, 10, 1};
  wall.SetPosition({0, 0, 3});
  battle.scene.Frames();
  RunToTheEnd();
  EXPECT_NEAR(Way(), 2.1f, 0.1f);
  battle.scene.Frames(2);
  EXPECT_EQ(battle.me->CameraInfo()->mainCamera->fieldOfView, sees) << "as far as before";
}

TEST_F(Dashes, EndAsOneIsStunned) {
  Press();
  battle.scene.Run(0.1);
  me.isStunned = true;
  battle.scene.Run(2);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(battle.me->CameraInfo()->mainCamera->fieldOfView, sees);
  me.isStunned = false;
  start = me.Object().Position();
  battle.scene.Run(1);
  EXPECT_NEAR(Way(), 0, 0.1f) << "nobody shoots off as he comes to";
}

TEST_F(Dashes, BringWindFromWhereOneGoes) {
  SceneObject::Copy(*Resources::Load<SceneObject>("People/Effects"), {.parent = me.Object()});
  me.Object().Add("PlayerEffectController");
  dynamic_cast<PlayerComponent&>(*me.PlayerEffectController()).OnPlayerInitialized();
  const SceneObject& wind = me.PlayerEffectController()->GetEffect(EffectType::Dash)->Object();
  for (const Vec2 way : {Vec2(1, 0), {-1, 0}, {0, 1}}) {
    battle.input.move = way;
    battle.scene.Run(1);
    Press();
    EXPECT_TRUE(wind.FindInChildren<ParticleSystem>()->IsPlaying());
    EXPECT_GT(glm::dot(wind.Forward(), Vec3(way.x, 0, way.y)), 0.9f) << way.x << " " << way.y;
    battle.input.move = {0, 0};
    battle.scene.Run(2);
    EXPECT_FALSE(wind.FindInChildren<ParticleSystem>()->IsPlaying());
  }
}

TEST_F(Dashes, AreRefusedInTheAir) {
  me.StateController()->SetState(JumpPad);
  Press();
  battle.scene.Run(0.5);
  EXPECT_EQ(me.StateController()->CurrentState(), JumpPad);
  EXPECT_EQ(finished, 0);
}

struct Invisibility : Oneself {
  Invisibility() : Oneself("InvisibilityAbility") {}
};

TEST_F(Invisibility, LastsUntilOneIsNoticed) {
  Press();
  battle.scene.Run(5.9);
  EXPECT_EQ(me.Story(), "invisible ");
  battle.scene.Run(0.2);
  EXPECT_EQ(me.Story(), "visible ");
  IPlayerWeaponController& weapons = *me.PlayerWeaponController();
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"a hit", [&] { me.LocalPlayerGetsDamage.Raise({}); }},
      {"a shot", [&] { weapons.MainWeaponShot.Raise(*weapons.CurrentWeapon()); }},
      {"a scanner", [&] { me.Object().Find<IRadarInstance>()->VisibilityStateChanged.Raise(true); }},
      {"death", [&] { me.LocalPlayerStartDying.Raise({}); }}};
  for (const auto& [what, happens] : ends) {
    battle.scene.Run(6.1);
    Press();
    happens();
    EXPECT_EQ(me.Story(), "invisible visible ") << "until " << what;
  }
  EXPECT_EQ(finished, 5);
}

TEST_F(Invisibility, MakesFasterMeanwhile) {
  const float usual = Speed();
  Press();
  EXPECT_NEAR(Speed(), usual * 1.1f, 0.05f);
}

struct Invincibility : Oneself {
  Invincibility() : Oneself("InvincibilityAbility") {}
};

TEST_F(Invincibility, MakesFasterMeanwhile) {
  const float usual = Speed();
  Press();
  EXPECT_EQ(me.Story(), "immortal to 80% for 3 s ");
  EXPECT_NEAR(Speed(), usual * 1.1f, 0.05f);
  battle.scene.Run(2.1);
  EXPECT_EQ(finished, 1);
  EXPECT_NEAR(Speed(), usual, 0.05f);
}

}  // namespace
}  // namespace game
