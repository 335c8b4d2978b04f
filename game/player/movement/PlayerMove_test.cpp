#include <gtest/gtest.h>

#include "game/data/settings/SettingsModel.h"
#include "game/player/movement/PlayerMoveController.h"
#include "game/player/movement/TackleController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

using enum PlayerStateController::PlayerState;

// As the game's own template has it.
std::string Mover() {
  TestScene scene{"[]", "build/content"};
  const auto player = Resources::Load<SceneObject>("PlayerRepresent");
  return WriteJson(static_cast<const MoveSettings&>(*player->Find<PlayerMoveController>()));
}

struct PlayerMove : testing::Test {
  PlayerMove() {
    me.StateController()->StateChanged +=
        [this](PlayerStateController::PlayerState state) { story += std::string(EnumName(state)) + " "; };
    battle.scene.Run(1);
    story.clear();
  }
  Vec3 At() const { return me.Object().Position(); }

  TestBattle battle{R"("PhotonTransformViewCustom": {}, "CharacterController": { "height": 1.8, "radius": 0.4 },
      "PlayerStateController": {}, "TackleController": { "preset": "Data/TackleContainer" }, "PlayerMoveController": )" +
                    Mover()};
  TestPlayer& me = *battle.me;
  PlayerMoveController& mover = *me.Object().Find<PlayerMoveController>();
  std::string story;
};

TEST_F(PlayerMove, TheFirstFrameAfterThePressMoves) {
  const Vec3 before = At();
  battle.input.move = {0, 1};
  battle.scene.Frames();
  EXPECT_GT(At().z, before.z);
  battle.scene.Run(0.2);
  EXPECT_GT(mover.Velocity().z, 0.9f * 5) << "nearly at full speed";
  battle.scene.Run(0.5);
  const float full = mover.Velocity().z;
  EXPECT_NEAR(full, 5 * 1.22f, 0.01f) << "sprinting";
  battle.input.move = {0, 0};
  battle.scene.Run(0.15);
  EXPECT_LT(mover.Velocity().z, full / 10);
  battle.scene.Run(1);
  EXPECT_EQ(mover.Velocity(), Vec3(0));
  EXPECT_EQ(story, "");
}

TEST_F(PlayerMove, Jumps) {
  const float ground = At().y;
  float top = ground;
  const auto jump = [&] {
    battle.input.jumps = true;
    battle.scene.Frames();
    battle.input.jumps = false;
    top = ground;
    EXPECT_TRUE(battle.scene.RunUntil([&] {
      top = std::max(top, At().y);
      return mover.Velocity().y == 0;
    }));
    return top - ground;
  };
  const float first = jump();
  EXPECT_NEAR(first, 0.85f, 0.1f);
  EXPECT_EQ(story, "Jumping Idle ");
  EXPECT_LT(jump(), first * 0.8f) << "again at once";
  battle.scene.Run(2.5);
  EXPECT_NEAR(jump(), first, 0.01f);
  SettingsModel::Instance().CurrentConfig().Jump = 0;
  battle.scene.Run(2.5);
  EXPECT_EQ(jump(), 0);
}

}  // namespace
}  // namespace game
