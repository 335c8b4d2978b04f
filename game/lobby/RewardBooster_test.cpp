#include "engine/ui/Text.h"
#include "game/screens/TestLobby.h"

namespace game {
namespace {

struct Booster : LobbyTest {
  static std::string Says(const char* name) {
    const Ref<SceneObject> text = Scenes::FindNamed(name);  // among what is seen
    return text ? text->Find<Text>()->text : "";
  }
};

TEST_F(Booster, AsksForTheProfileOnceWhenPremiumTimeIsOver) {
  EXPECT_EQ(Says("SoftRewardEffective") + " " + Says("PremiumTimeLeftText"), "100% ");
  const std::string premium = Format(
      R"({"id": "1", "pbi": {"st": 0, "pte": {0}}, "di": {"battleEffectiveVisual": 2}, "m": {}, "w0": {}, "w1": {},)"
      R"( "pp": [], "r": {}, "wl": []})",
      static_cast<std::int64_t>(Clock::Utc()) + 8);
  ASSERT_TRUE(Profile().Restore(premium));
  scene.Run(6);
  EXPECT_EQ(Says("SoftRewardEffective") + " " + Says("PremiumTimeLeftText"), "200% 2 s");
  EXPECT_EQ(Heard(), "");
  scene.Run(10);
  EXPECT_EQ(Heard(), "[\"player_get\",{\"s\":\"\"}]\n");
  EXPECT_EQ(Says("SoftRewardEffective") + " " + Says("PremiumTimeLeftText"), "100% ");
}

}  // namespace
}  // namespace game
