#include "game/battle/objects/JumpPadController.h"

#include "engine/render/ParticleSystem.h"
#include "game/audio/AudioHelper.h"
#include "game/player/PlayerStateController.h"
#include "game/player/movement/TestMover.h"
#include "game/presentation/IPlayerEffectController.h"
#include "tests/Ears.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

TEST(JumpArc, RisesToItsHeightAndLands) {
  const Vec3 pad{0}, near{10, 0, 0}, high{10, 2, 0};
  const auto expect = [](Vec3 point, float out, float up) {
    EXPECT_NEAR(point.x, out, 0.01f);
    EXPECT_NEAR(point.y, up, 0.01f);
  };
  const JumpArc level = MakeJumpArc(pad, near, 4, /*isAsymmetric=*/false);
  expect(level[15], 5, 4), expect(level[28], 9.33f, 1.0f), expect(level[29], 10, 0);
  const JumpArc upwards = MakeJumpArc(pad, high, 4, /*isAsymmetric=*/true);
  expect(upwards[28], 9.33f, 2.59f), expect(upwards[29], 10, 2);
}

struct JumpPadTest : testing::Test {
  struct Template {
    Template() {
      TestScene::Put("Pad.prefab", R"({"children": [{"template": "Maps/Parts/JumpPad", "components": {
          "NetObject": {"netId": 50},
          "JumpPadController": {"finalPoint": [0, 2, 12], "landingPoint": [0, 1, 12], "height": 3}}}]})");
    }
  };
  JumpPadTest() {
    ControllersManager::Instance().AddController(me);
    SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
    battle.scene.Frames(2);
    SceneObject::Copy(*Resources::Load<SceneObject>("Pad"));
  }

  const std::string moving = MovingPlayer();
  Template m_template;
  TestBattle battle{moving + R"(, "PlayerEffectController": {})"};
  TestPlayer& me = *battle.me;
  PlayerStateController& state = *me.StateController();
};

TEST_F(JumpPadTest, CarriesThePlayerAcross) {
  battle.opponent->Object().SetPosition({20, 0.9f, 0});
  SceneObject& effects = SceneObject::Copy(*Resources::Load<SceneObject>("People/Effects"), {.parent = me.Object()});
  effects.SetRotation(FromEuler({0, 90, 0}));  // the body needn't face the way
  dynamic_cast<PlayerComponent&>(*me.PlayerEffectController()).OnPlayerInitialized();
  constexpr float Aside = 0.6f;
  me.Object().SetPosition({Aside, 0.9f, 0});
  state.SetState(PlayerStateController::PlayerState::Dash);  // the pad throws players who dash, too
  battle.scene.Frames();
  EXPECT_GT(Scenes::FindNamed("Arrow")->Forward().z, 0.9f) << "it shows the way";
  EXPECT_TRUE(battle.scene.RunUntil(
      [this] { return state.CurrentState() == PlayerStateController::PlayerState::JumpPad; }, 0.1));
  const ParticleSystem& air = *Scenes::FindNamed("Air")->Find<ParticleSystem>();
  EXPECT_TRUE(air.IsPlaying());
  EXPECT_NEAR(me.Object().Position().x, Aside, 0.1f) << "from where he stood";
  EXPECT_TRUE(std::ranges::any_of(
      Ears().Hear(), [](const Voice* voice) { return voice->clip->name.starts_with(AudioHelper::JumpPadGroup); }));
  const ParticleSystem& wind = *me.Object().FindChild("Effects/JumpPad/Lines")->Find<ParticleSystem>();
  float top = 0, longest = 0, lowestThere = 99, windAhead = 0;  // metres
  EXPECT_TRUE(battle.scene.RunUntil(
      [&] {
        const Vec3 before = me.Object().Position();
        battle.scene.Frames();
        longest = std::max(longest, glm::distance(me.Object().Position(), before));
        top = std::max(top, me.Object().Position().y);
        windAhead = std::max(windAhead, wind.WorldBounds().Middle().z - me.Object().Position().z);
        if (me.Object().Position().z > 11) lowestThere = std::min(lowestThere, me.Object().Position().y);
        return state.CurrentState() == PlayerStateController::PlayerState::Idle;
      },
      2));
  EXPECT_NEAR(top, 0.9f + 3, 0.1f);
  EXPECT_NEAR(me.Object().Position().z, 12, 0.2f);
  EXPECT_NEAR(lowestThere, 0.9f + 1, 0.1f) << "he comes down on it";
  EXPECT_LT(longest, 0.5f);
  EXPECT_GT(windAhead, 1) << "one sees it";
  const std::string heard = battle.room.Heard();
  EXPECT_NE(heard.find("JumpPadTurnOnVisualsRPC"), std::string::npos);
  EXPECT_NE(heard.find("JumpPadTurnOffVisualsRPC"), std::string::npos);
  EXPECT_NE(heard.find("StopEffectRPC"), std::string::npos);
}

TEST_F(JumpPadTest, ThrowsAlikeWhateverTheFrameRate) {
  using enum PlayerStateController::PlayerState;
  float usual = 0;
  for (const Pace& pace : Paces) {
    me.Object().SetPosition({0, 0.9f, 0});
    ASSERT_TRUE(battle.scene.RunUntil([this] { return state.CurrentState() == JumpPad; }));
    pace.Run(0.5);
    const float way = me.Object().Position().z;
    if (usual == 0) usual = way;
    EXPECT_NEAR(way, usual, 0.3f) << pace.rate << (pace.hasHitch ? " with a hitch" : "");
    ASSERT_TRUE(battle.scene.RunUntil([this] { return state.CurrentState() == Idle; }));
  }
}

TEST_F(JumpPadTest, WhoDiesInTheAirStaysDead) {
  battle.scene.Run(0.3);
  state.SetState(PlayerStateController::PlayerState::Dead);
  me.PlayerMoveController()->OnLocalPlayerDeathStateChanged(/*dead=*/true, /*forced=*/false);
  battle.scene.Run(2);
  EXPECT_EQ(state.CurrentState(), PlayerStateController::PlayerState::Dead);
  EXPECT_LT(me.Object().Position().z, 6);
}

}  // namespace
}  // namespace game
