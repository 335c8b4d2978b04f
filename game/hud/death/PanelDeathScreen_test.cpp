#include "game/hud/death/PanelDeathScreen.h"

#include "engine/input/Input.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/IGuiManager.h"
#include "game/hud/death/RespawnButton.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct DeathScreenTest : testing::Test {
  Ref<PanelDeathScreen> Open(bool suicide = false) {
    const Ref<PanelDeathScreen> screen = Gui().Show<PanelDeathScreen>(DisplayMode::DialogHideScreen);
    screen->Init(*battle.me, {.Killer = suicide ? battle.me : battle.opponent,
                              .KillerWeapon = &weapon,
                              .KillerName = "Eve",
                              .Seconds = 3,
                              .AutoRespawnSeconds = 5,
                              .KillerArmor = 5,
                              .KillerHealth = 80,
                              .KillerMaxArmor = 200,
                              .KillerMaxHealth = 1000,
                              .KillerScoreVsYou = 2,
                              .YourScoreVsKiller = 7,
                              .Suicide = suicide});
    return screen;
  }
  std::string Shown(const PanelDeathScreen& screen) const {
    std::string shown;
    for (const auto& text : screen.Object().FindAllInChildren<engine::Text>()) {
      if (text->IsActiveAndEnabled()) shown += text->text + " ";
    }
    return shown;
  }

  TestBattle battle;
  Ref<SceneObject> canvas = SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas"));
  AbilityModel weapon{"StunAbility"};
};

TEST_F(DeathScreenTest, OneComesBackByTheButtonOrByOneself) {
  const Ref<PanelDeathScreen> screen = Open();
  EXPECT_NE(Shown(*screen).find("005"), std::string::npos);
  EXPECT_NE(Shown(*screen).find("080"), std::string::npos);
  for (const auto& [score, kills] : {std::pair("killerScoreText", "7"), {"localScoreText", "2"}})
    EXPECT_EQ(Scenes::FindNamed(score)->Find<engine::Text>()->text, kills);
  for (const auto& bar : screen->Object().FindAllInChildren<engine::Image>())
    if (bar->Object().name == "_bar") EXPECT_LT(bar->FillAmount(), 0.5f) << "little is left of her";
  const auto isGrey = [&] {
    return std::ranges::any_of(screen->Object().FindAllInChildren<GreyOut>(),
                               [](const auto& effect) { return effect->IsEnabled(); });
  };
  battle.scene.Run(2.5);
  EXPECT_EQ(Scenes::FindNamed("_secondsLeftText")->Find<engine::Text>()->text, "1");
  EXPECT_FALSE(Scenes::FindNamed("_goText")->Find<engine::Graphic>()->IsEnabled());
  EXPECT_EQ(battle.Faces(screen->Object()), "Eve ");
  EXPECT_NE(Shown(*screen).find("Eve"), std::string::npos);
  EXPECT_EQ(Scenes::FindNamed("activeAbilityImage")->Find<engine::Image>()->sprite->name, "StunAbility");
  screen->OnRespawnButtonClicked();
  EXPECT_EQ(battle.me->Story(), "");
  EXPECT_TRUE(isGrey());
  battle.scene.Run(1);
  EXPECT_FALSE(isGrey());
  screen->OnRespawnButtonClicked();
  EXPECT_EQ(battle.me->Story(), "respawned ");
  battle.scene.Run(8);
  EXPECT_EQ(battle.me->Story(), "");

  Open();
  battle.scene.Run(7.9);
  EXPECT_EQ(battle.me->Story(), "");
  battle.scene.Run(0.2);
  EXPECT_EQ(battle.me->Story(), "respawned ");

  Open();
  battle.scene.Run(3.1);
  Input::Current().Press(KeyCode{' '}, true);
  battle.scene.Frames(2);
  EXPECT_EQ(battle.me->Story(), "respawned ") << "also by a key";
  EXPECT_EQ(battle.scene.Errors(), "");
}

TEST_F(DeathScreenTest, LeadsBackWhenTheKillerHasLeft) {
  Gui().Show<PanelDeathScreen>(DisplayMode::DialogHideScreen)->Init(*battle.me, {.KillerName = "Eve", .Seconds = 3});
  battle.scene.Run(3.1);
  EXPECT_EQ(battle.me->Story(), "respawned ");
  EXPECT_EQ(battle.scene.Errors(), "");
}

TEST_F(DeathScreenTest, ClosesWithTheBattle) {
  Open();
  Broadcaster::Raise(BattleFinished{nullptr});
  battle.scene.Run(9);
  EXPECT_FALSE(Gui().TryGet<PanelDeathScreen>());
  EXPECT_EQ(battle.me->Story(), "") << "nobody comes back into it";
}

TEST_F(DeathScreenTest, StaysBehindTheMenu) {
  Open();
  Input::Current().cursorFenced = true;
  Gui().OnAndroidBackButtonPressed();
  battle.scene.Run(1);
  EXPECT_EQ(Gui().LastOpenedGui(), "PauseScreen");
  EXPECT_FALSE(Input::Current().cursorFenced) << "one may also want to go to another window";
  EXPECT_TRUE(Gui().TryGet<PanelDeathScreen>()) << "or nobody would come back";
  battle.scene.Run(2.5);
  Input::Current().Press(KeyCode{' '}, true);
  battle.scene.Frames(2);
  EXPECT_EQ(battle.me->Story(), "") << "nor by a key while the menu lies over the button";
}

TEST_F(DeathScreenTest, ClosesWithTheDeath) {
  Open();
  battle.me->LocalPlayerRespawned.Raise(*battle.me);  // as when the match begins anew
  battle.scene.Run(2);
  EXPECT_FALSE(Gui().TryGet<PanelDeathScreen>());
}

TEST_F(DeathScreenTest, TellsWhoWasCareless) {
  const std::string shown = Shown(*Open(/*suicide=*/true));
  EXPECT_NE(shown.find("killed_by_oneself"), std::string::npos);
  EXPECT_EQ(shown.find("005"), std::string::npos);
}

}  // namespace
}  // namespace game
