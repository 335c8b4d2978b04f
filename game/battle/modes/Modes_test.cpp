// What ends a battle, and when.
#include "game/battle/Objectives.h"
#include "game/battle/modes/ModeController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct TestStuff final : Tracked, IStuffManager {
  int mine = 0, theirs = 0;
  int CountOf(Actor player) const override { return player == Room::Current().Me().actor ? mine : theirs; }
  int LocalPlayerStuffCount() const override { return mine; }
};

TEST(CaptureAndControl, IsWonByWhoLeadsWithEnoughForLongEnough) {
  TestBattle battle;
  TestStuff stuff;
  ControllersManager::Instance().AddController(&stuff);
  const auto rules = ModeController::Create(GameModeType::TeamCAC, {.MaxScore = 10, .Timer = 30});
  std::string story;
  rules->StartedTimer += [&](float seconds) { story += std::to_string(int(seconds)) + " s, "; };
  rules->ResetedTimer += [&] { story += "reset, "; };
  const struct {
    int mine, theirs;
    const char* story;
  } cases[] = {{9, 8, "reset, "},   {10, 9, "30 s, "},  {12, 9, ""},
               {12, 12, "reset, "}, {12, 13, "30 s, "}, {14, 13, "reset, 30 s, "}};
  for (const auto& c : cases) {
    stuff.mine = c.mine;
    stuff.theirs = c.theirs;
    rules->Update(battle.hub);
    EXPECT_EQ(std::exchange(story, {}), c.story) << c.mine << ":" << c.theirs;
    EXPECT_EQ(battle.hub.TeamScore(Team::blue), c.mine);
  }
  EXPECT_FALSE(rules->MatchFinished());
  rules->TimeIsUp();
  EXPECT_TRUE(rules->MatchFinished());
}

TEST(Overtime, BeginsForAllWhoeverComesAsBlueIsAtTheWagon) {
  TestBattle battle;
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Parts/Payload"));
  const auto wagon = FindController<IWagonController>();
  const auto overtime = FindController<IOvertimeController>();
  battle.room.Raise<PhotonEventsCode::StartOvertime>({});
  EXPECT_FALSE(overtime->IsOvertime()) << "that is for the master to say";

  battle.me->Object().SetPosition(wagon->Wagon()->Position());
  battle.scene.Frames(2);
  battle.room.Heard();
  const auto rules = ModeController::Create(GameModeType::TeamWagonCapture, {});
  rules->TimeIsUp();
  rules->Update(battle.hub);
  EXPECT_TRUE(overtime->IsOvertime());
  EXPECT_FALSE(rules->MatchFinished());
  TestPeer newcomer;
  newcomer.Enter(Enter::Join, TestRoom::Name, "Ned");
  battle.scene.Frames(8);
  EXPECT_NE(newcomer.Heard().find("Event #1"), std::string::npos);
}

}  // namespace
}  // namespace game
