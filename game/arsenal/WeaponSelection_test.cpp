#include <gmock/gmock.h>

#include "engine/core/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/Text.h"
#include "game/arsenal/WeaponSelectionScreen.h"
#include "game/arsenal/stage/LookView.h"
#include "game/lobby/preview/ShopWepaonController.h"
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
  const auto guns = Scenes::FindAll<ShopWepaonController>(Which::All);  // including the gun of the player's figure
  Vec2 finger = Vec2(Device::Current().screenWidth, Device::Current().screenHeight) / 2.0f;
  const auto turnInASecond = [&](float pixelsAFrame) {
    std::vector<Vec3> before;
    for (const auto& gun : guns) before.push_back(gun->Object().Forward());
    for (int frame = 0; frame < 60; ++frame, scene.Frames()) Input::Current().Move(1, finger -= Vec2(pixelsAFrame, 0));
    float turned = 0;
    for (std::size_t i = 0; i < guns.size(); ++i)
      turned = std::max(turned, Angle(before[i], guns[i]->Object().Forward()));
    return turned;
  };
  EXPECT_NEAR(turnInASecond(0), 20, 3) << "it turns slowly";
  Input::Current().Land(1, finger);
  EXPECT_GT(turnInASecond(5), 50) << "and with a finger";
  Input::Current().Lift(1);
  EXPECT_NEAR(turnInASecond(0), 20, 3) << "which lets it go on as before";
  Tap("sniper");
  EXPECT_EQ(name(), "S3_Sniper");
  Tap("pistol");
  EXPECT_TRUE(Scenes::FindNamed("unableToSelectText")) << "it is in the other slot";
  Tap("rifle");
  EXPECT_EQ(name(), "S1_Rifle") << "back at the kind that one holds";
  EXPECT_FALSE(Scenes::FindNamed("unableToSelectText")) << "it is in this one";
  Tap("selectRightButton");
  const std::string chosen = name();
  EXPECT_NE(chosen, "S1_Rifle");
  EXPECT_TRUE(Scenes::Find<LookView>()->Object().FindChild("icon")->Find<Graphic>()->IsEnabled()) << "one sees it";
  EXPECT_FALSE(Scenes::FindNamed("unableToSelectText")) << "one has it";
  engine::Tap(Scenes::FindNamed("items")->FindAllInChildren<engine::Button>()[1]->Object());
  scene.Run(0.5);
  screen->Close();
  scene.Run(1);
  EXPECT_THAT(Heard(), testing::HasSubstr("player_set_wpnskin")) << "nor is its paint lost";
  EXPECT_EQ(Equipment().MainWeapons()[0].ServerData.ResourceName(), chosen);
  EXPECT_EQ(scene.Errors(), "");
}

TEST_F(WeaponSelection, OfTheArsenalOneSeesFirstWhatOneHolds) {
  Equipment().TryEquipMainWeapon(0, 12, {});
  scene.Run(1);
  Tap("_rightBlockGroup/_battleButton"), Tap("_weaponSlotsViews1");
  Tap("120");
}

}  // namespace
}  // namespace game
