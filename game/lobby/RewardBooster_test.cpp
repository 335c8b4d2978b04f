#include "backend/meta/Account.h"
#include "engine/assets/Json.h"
#include "engine/ui/Text.h"
#include "game/gui/widgets/tooltips/HelpTooltip.h"
#include "game/screens/TestLobby.h"

namespace game {
namespace {

struct Booster : LobbyTest {
  static std::string Says() {
    std::string texts;
    for (const char* name : {"SoftRewardEffective", "PremiumTimeLeftText", "StepUpgradeTimeLeftText"}) {
      const Ref<SceneObject> text = Scenes::FindNamed(name);  // finds only what is seen
      texts += (text ? text->Find<Text>()->text : "") + " ";
    }
    return texts;
  }
};

TEST_F(Booster, TellsWhatBattlesBringUntilPremiumTimeIsOver) {
  EXPECT_EQ(Says(), "100%  MAX ");
  const std::string premium = Format(
      R"({"id": "1", "pbi": {"st": 0, "pte": {0}}, "di": {"battleEffectiveVisual": 2}, "m": {}, "w0": {}, "w1": {},)"
      R"( "pp": [], "r": {}, "wl": []})",
      static_cast<std::int64_t>(Clock::Utc()) + 8);
  ASSERT_TRUE(Profile().Restore(premium));
  scene.Run(6);
  EXPECT_EQ(Says(), "200% 2 s MAX ");
  const Quat needle = Scenes::FindNamed("dial")->FindChild("Arrow")->LocalRotation();
  EXPECT_LT(DeltaAngle(0, ToEuler(needle).z), -60) << "to the right";
  EXPECT_EQ(Heard(), "");
  scene.Run(10);
  EXPECT_EQ(Heard(), "[\"player_get\",{\"s\":\"\"}]\n");
  EXPECT_EQ(Says(), "100%  MAX ");
  for (const bool isExplained : {true, false}) {
    Tap("booster/help");
    EXPECT_EQ(bool(Scenes::Find<HelpTooltip>()), isExplained) << "until it is pressed again";
  }
}

TEST_F(Booster, KnowsOfPremiumTimeThatEndedElsewhere) {
  const auto tables = backend::Tables::Load("build/content/meta");
  Json package = tables.accounts.at("player");
  package["id"] = Profile().Id();
  package["pbi"]["pte"] = static_cast<std::int64_t>(Clock::Utc()) + 4;
  ASSERT_TRUE(Profile().Restore(backend::account::Complete(tables, package, Clock::Utc()).dump()));
  Tap("_rightBlockGroup/_battleButton");
  scene.Run(5);
  EXPECT_EQ(Profile().PlayerDynamicInfo().BattleEffectiveVisual, 2) << "nobody has asked";
  Gui().OnAndroidBackButtonPressed();
  scene.Run(10);
  EXPECT_EQ(Says(), "100%  MAX ") << "as the next battle will be paid";
}

}  // namespace
}  // namespace game
