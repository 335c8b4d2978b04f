#include "game/player/PlayerStateController.h"

#include "engine/assets/Asset.h"
#include "game/foundation/ControllersManager.h"
#include "tests/TestPlayer.h"
#include "tests/TestRoom.h"

namespace game {
namespace {

using enum PlayerStateController::PlayerState;

struct PlayerStates : testing::Test {
  PlayerStates() {
    ControllersManager::Init();
    TestScene::Put("Fighter.prefab",
                   R"({ "components": { "NetObject": {}, "TestPlayer": {}, "PlayerStateController": {} } })");
    NetObject::FindTemplate() = [](std::string_view name) { return Resources::Load<SceneObject>(name); };
  }
  Ref<PlayerStateController> Watch(const SceneObject& player) {
    const auto states = player.Find<PlayerStateController>();
    states->StateChanged +=
        [this](PlayerStateController::PlayerState state) { story += std::to_string(static_cast<int>(state)) + " "; };
    return states;
  }

  TestScene scene;
  TestRoom room{scene};
  std::string story;
};

TEST_F(PlayerStates, MineIsToldToTheOthersEachTime) {
  const auto mine = Watch(*NetObject::Create("Fighter", Vec3(0), Quat(1, 0, 0, 0)));
  room.Heard();
  for (int i = 0; i < 2; ++i) {
    mine->SetState(Dash);
    EXPECT_NE(room.Heard().find("ChangeState"), std::string::npos);
  }
  EXPECT_EQ(mine->CurrentState(), Dash);
  EXPECT_EQ(story, "5 5 ");
}

TEST_F(PlayerStates, AnothersIsWhatItsOwnerSays) {
  constexpr int TheirId = 200001;
  room.other.Spawn({TheirId}, false, "Fighter");
  scene.Frames(8);
  const auto theirs = Watch(NetObject::Find(TheirId)->Object());
  theirs->SetState(Dead);
  EXPECT_EQ(room.Heard().find("ChangeState"), std::string::npos);
  EXPECT_EQ(theirs->CurrentState(), Idle);
  room.other.Call(TheirId, To::Others, "ChangeState", {std::uint8_t{4}});
  scene.Frames(8);
  EXPECT_EQ(theirs->CurrentState(), Jumping);
  EXPECT_EQ(story, "4 ");
}

}  // namespace
}  // namespace game
