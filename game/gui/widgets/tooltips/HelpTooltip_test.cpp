#include "engine/core/Device.h"
#include "engine/ui/Hand.h"
#include "game/gui/Canvases.h"
#include "game/gui/TestGui.h"
#include "game/gui/widgets/tooltips/ButtonHelpTooltip.h"

namespace game {
namespace {

struct HelpTooltips : GuiTest {
  HelpTooltips() { SceneObject::Copy(*Resources::Load<SceneObject>("Gui/TopCanvas")); }

  // A button of 100x100 that explains itself, pressed.
  SceneObject& Open(const std::string& corner) {
    const std::string path = "Gui/TestHelp" + corner;
    TestScene::Put(path + ".ui", "Help " + corner + " 100x100 Image SpecialButton ButtonHelpTooltip Text=help_soft");
    SceneObject& button = SceneObject::Copy(*Resources::Load<SceneObject>(path), {.parent = canvas});
    scene.Frames();
    Press(button);
    return button;
  }
  void Press(const SceneObject& object) {
    const auto corners = RectOf(object)->WorldCorners();
    Tap(Vec2(corners[0] + corners[2]) / 2.0f);
    scene.Run(0.5);
  }
  Ref<HelpTooltip> Bubble() const { return Scenes::Find<HelpTooltip>(); }
};

TEST_F(HelpTooltips, StandBelowTheirButtonInsideThePicture) {
  for (const char* corner : {"center", "left", "topright"}) {
    SceneObject& button = Open(corner);
    ASSERT_TRUE(Bubble()) << corner;
    const auto bubble = RectOf(Bubble()->Object())->WorldCorners(), above = RectOf(button)->WorldCorners();
    EXPECT_LT(bubble[1].y, above[0].y) << corner;
    EXPECT_GE(bubble[0].x, 0) << corner;
    EXPECT_LE(bubble[2].x, Device::Current().screenWidth) << corner;
    button.DestroyNow();
    scene.Frames(2);
    EXPECT_FALSE(Bubble()) << corner;
  }
}

TEST_F(HelpTooltips, GoAtTheNextTouchElsewhere) {
  SceneObject& button = Open("center");
  Press(Bubble()->Object());
  EXPECT_TRUE(Bubble()) << "the bubble itself may be touched";
  Press(button);
  EXPECT_FALSE(Bubble());
  Press(button);
  EXPECT_TRUE(Bubble());
  Tap({5, 5});
  EXPECT_FALSE(Bubble());
}

}  // namespace
}  // namespace game
