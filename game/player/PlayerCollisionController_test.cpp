#include "engine/assets/Asset.h"
#include "engine/physics/Physics.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/ISceneController.h"
#include "tests/TestBattle.h"
#include "tests/TestPlayer.h"
#include "tests/TestRoom.h"

namespace game {
namespace {

struct Lounge final : Tracked, ISceneController {
  mutable std::array<PlayerModel, 4> others;

  game::SceneType SceneType() const override { return game::SceneType::LobbyScene; }
  Ref<Camera> MainCamera() const override { return nullptr; }
  Ref<PlayerModel> MyPlayer() const override { return nullptr; }
  std::vector<Ref<PlayerModel>> OtherPlayerModels() const override {
    return std::vector<Ref<PlayerModel>>(others.begin(), others.end());
  }
  std::vector<Ref<PlayerModel>> AllPlayerModels() const override { return OtherPlayerModels(); }
  void AddNewPlayer(PlayerModel&) override {}
  void RemovePlayer(PlayerModel&) override {}
  void RespawnPlayer(PlayerModel&) override {}
};

TEST(PlayerCollisions, EndInACrowd) {
  TestScene scene{"[]", "build/content"};
  ControllersManager::Init();
  TestRoom room{scene};
  TestScene::Put("Guest.prefab", R"({"layer": "Player", "components": {"NetObject": {}, "TestPlayer": {},
      "PlayerCollisionController": {"preset": "Data/PlayerCollisionSettingsContainer"}}})");
  NetObject::FindTemplate() = [](std::string_view name) { return Resources::Load<SceneObject>(name); };
  Lounge lounge;
  ControllersManager::Instance().AddController(lounge);
  NetObject::Create("Guest", Vec3(0), Quat(1, 0, 0, 0));
  for (PlayerModel& other : lounge.others) {
    other.PlayerTransform = SceneObject::Create("Other");
    other.PlayerTransform->SetPosition({5, 0, 0});
  }
  const auto meet = [&] {
    scene.Frames(2);
    return Physics::DoLayersMeet(Layers::Index("Player"), Layers::Index("Player"));
  };
  for (int i : {0, 1}) lounge.others[std::size_t(i)].PlayerTransform->SetPosition({0.5f, 0, 0});
  EXPECT_TRUE(meet());
  lounge.others[2].PlayerTransform->SetPosition({0, 0, 0.9f});
  EXPECT_FALSE(meet());
  lounge.others[0].PlayerTransform->SetPosition({2, 0, 0});
  EXPECT_TRUE(meet());
}

TEST(PlayerCollisions, AreWithOpponentsOnly) {
  TestBattle battle{R"("PlayerCollisionController": {"preset": "Data/PlayerCollisionSettingsContainer"})"};
  battle.scene.Frames(2);
  const auto meets = [&](const TestPlayer& other) {
    return Physics::DoLayersMeet(battle.me->Object().layer, other.Object().layer);
  };
  EXPECT_TRUE(meets(*battle.opponent));
  EXPECT_FALSE(meets(*battle.mate));
  const int theirs = battle.opponent->Object().layer;
  for (const GameModeType mode : {GameModeType::TeamDeathmatch, GameModeType::Deathmatch}) {
    battle.ChangeMode(mode);
    battle.scene.Run(0.2);
    EXPECT_EQ(Physics::DoLayersMeet(theirs, theirs), mode == GameModeType::Deathmatch) << "they are friends, or aren't";
  }
}

}  // namespace
}  // namespace game
