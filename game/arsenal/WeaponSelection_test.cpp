#include "engine/ui/Text.h"
#include "game/arsenal/WeaponSelectionScreen.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/screens/TestLobby.h"

namespace game {
namespace {

struct WeaponSelection : LobbyTest {
  WeaponSelection() : LobbyTest("veteran") {}
};

TEST_F(WeaponSelection, TakesWhatIsSeenAsItCloses) {
  const Ref<WeaponSelectionScreen> screen = Gui().Show<WeaponSelectionScreen>();
  screen->Init(0);
  scene.Run(1);
  const auto name = [] { return Scenes::FindNamed("weaponNameText")->Find<Text>()->text; };
  EXPECT_EQ(name(), "S1_Rifle");
  Tap("selectRightButton");
  const std::string chosen = name();
  EXPECT_NE(chosen, "S1_Rifle");
  screen->Close();
  scene.Run(1);
  EXPECT_EQ(Equipment().MainWeapons()[0].ServerData.ResourceName(), chosen);
  EXPECT_EQ(scene.Errors(), "");
}

}  // namespace
}  // namespace game
