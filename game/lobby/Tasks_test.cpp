#include <set>
#include <sstream>

#include "backend/meta/DailyTasks.h"
#include "backend/meta/Profiles.h"
#include "backend/meta/Tables.h"
#include "engine/assets/Json.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/widgets/effects/Animations.h"
#include "game/meta/server/Pushed.h"
#include "game/meta/server/Request.h"
#include "game/meta/server/ServerError.h"
#include "game/player/records/PlayerData.h"
#include "game/screens/TestLobby.h"

namespace game {
namespace {

struct Tasks : LobbyTest {
  // Each task's title and progress, or what can be done with it; from top to bottom.
  static std::string List() {
    std::string list;
    for (const SceneObject* slot : Scenes::FindNamed("tasks")->FindChild("list/children")->Children()) {
      if (!slot->IsActive()) continue;
      const auto says = [&](const char* child) {
        const Ref<SceneObject> object = slot->FindChild(child);
        return object->IsActive() ? object->FindInChildren<Text>()->text : "";
      };
      list += says("title") + " " + says("progress") + says("collect") +
              (slot->FindChild("passed")->IsActive() ? "done; " : "; ");
    }
    return list;
  }
};

TEST_F(Tasks, AreCollectedOnceAndTheLobbyStaysUsable) {
  EXPECT_EQ(List(), "Up close 0/3; Plan B 0/5; Long way 0/2000; ");
  const auto timeLeft = [] { return Scenes::FindNamed("clock")->FindChild("text")->Find<Text>()->text; };
  const std::string atFirst = timeLeft();
  scene.Run(2);
  EXPECT_NE(timeLeft(), atFirst) << "the day runs out";
  for (int kill = 0; kill < 3; ++kill) {
    ClientServerController::Request().Command(ClientServerCommands::player_event, R"({"t": 1, "s": 2})");
  }
  scene.Run(1);
  EXPECT_EQ(List(), "Plan B 0/5; Long way 0/2000; Up close Collect; ");
  const int before = Profile().Resources().Soft;
  EXPECT_EQ(TapOn("collect"), "");
  ASSERT_TRUE(scene.RunUntil([] { return Scenes::Find<FlyingIcon>() != nullptr; }, 1));
  scene.Frames(2);
  const auto way = [coin = Scenes::Find<FlyingIcon>()] {
    return glm::distance(coin->Object().Position(), Scenes::FindNamed("iconSoft")->Position());
  };
  const float wholeWay = way();
  scene.Run(0.2);
  EXPECT_LT(way(), wholeWay) << "coins fly to the purse";
  scene.Run(1);
  EXPECT_EQ(List(), "Up close done; Plan B 0/5; Long way 0/2000; ");
  EXPECT_EQ(Profile().Resources().Soft, before + 200);
  Tap("buttonSettings");
  EXPECT_FALSE(Scenes::Find<FlyingIcon>()) << "they have arrived";
}

// The client tells the server of every deed that a task of the catalogue asks for. Whoever plays against bots alone
// can't do any other.
TEST_F(Tasks, CanAllBeDone) {
  using enum WeaponSlotType;
  for (const WeaponSlotType slot : {MainPrimary, MainSecondary, Melee}) {
    for (const bool isCritical : {false, true}) Broadcaster::Raise(LocalDamageMessageSended{10, isCritical, slot});
    Broadcaster::Raise(KillLocalEnemy{true, {.WeaponSlot = slot}});
  }
  for (const bool isTakeOff : {true, false}) Broadcaster::Raise(LocalPlayerJumped{isTakeOff});
  Broadcaster::Raise(LocalPlayerMoved{Vec3(0, 0, 10)});
  scene.Run(1.5);
  std::istringstream deeds(Heard());
  const auto tables = backend::Tables::Load("build/content/meta");
  std::set<std::string> open;
  for (const Json& task : tables.dailyQuest) open.insert(task["templateId"]);
  for (std::string deed; std::getline(deeds, deed);) {
    for (const Json& task : tables.dailyQuest) {
      constexpr std::int64_t Today = 1;
      backend::Profile profile{.day = Today, .tasks = {{{"templateId", task["templateId"]}}}};
      const auto growth = backend::tasks::Count(tables, profile, (*ParseJson(deed))[1], Today);
      if (growth != backend::tasks::Growth::None) open.erase(task["templateId"]);
    }
  }
  EXPECT_EQ(open, std::set<std::string>());
}

TEST_F(Tasks, NobodyWaitsForAServerThatRefuses) {
  ServerHandlers::OnEvent("daily_quest", R"({"rt": 0, "q": []})");
  scene.Frames(2);
  EXPECT_EQ(List(), "");
  EXPECT_TRUE(Scenes::FindNamed("nothing")) << "one reads that there are none";
  ServerHandlers::OnEvent("daily_quest", R"({"rt": 0, "q": [{"title": "Odd", "uid": "?", "isFull": true},
    {"title": "A"}, {"title": "B"}, {"title": "C"}, {"title": "D"}]})");
  scene.Run(0.2);
  EXPECT_EQ(List(), "A 0/0; B 0/0; C 0/0; D 0/0; Odd Collect; ");
  const SceneObject& first = *Scenes::FindNamed("tasks")->FindChild("list/children")->Children().front();
  EXPECT_TRUE(engine::CanScrollTo(first)) << "a finger can drag the list to the others";
  server->isDeaf = true;
  Tap("collect");  // the list shows this task, though it is the last
  EXPECT_NE(TapOn("buttonSettings"), "") << "the screen waits";
  Broadcaster::Raise(CS_ServerError{"err_nolevel"});
  Tap("collect");
}

}  // namespace
}  // namespace game
