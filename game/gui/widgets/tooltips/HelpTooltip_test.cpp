#include "engine/core/Device.h"
#include "engine/ui/Hand.h"
#include "game/gui/Canvases.h"
#include "game/gui/TestGui.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/gui/widgets/tooltips/ButtonHelpTooltip.h"

namespace game {
namespace {

struct HelpTooltips : GuiTest {
  HelpTooltips() { SceneObject::Copy(*Resources::Load<SceneObject>("Gui/TopCanvas")); }

  // A button of 100x100 that explains itself, already pressed.
  ButtonHelpTooltip& Open(const std::string& corner, const std::string& place) {
    const std::string path = "Gui/TestHelp" + corner + place;
    TestScene::Put(path + ".ui",
                   "Help " + corner + " 100x100 Image SpecialButton ButtonHelpTooltip Text=help_soft _place=" + place);
    auto& help = *SceneObject::Copy(*Resources::Load<SceneObject>(path), {.parent = canvas}).Find<ButtonHelpTooltip>();
    help.OnTooltipHide +=
        [this](HelpTooltip&, bool isPressedAgain) { hides += isPressedAgain ? "pressed " : "beside "; };
    scene.Frames();
    help.OnButtonClick();
    scene.Run(0.5);
    return help;
  }
  // Where the bubble stands, seen from the button; "outside" if a part of it isn't on the screen.
  static std::string SideOf(const ButtonHelpTooltip& help) {
    const auto bubble = RectOf(help.ToolTip()->Object())->WorldCorners(),
               button = RectOf(help.Object())->WorldCorners();
    const Device& screen = Device::Current();
    const bool isInside =
        bubble[0].x >= 0 && bubble[0].y >= 0 && bubble[2].x <= screen.screenWidth && bubble[2].y <= screen.screenHeight;
    if (!isInside) return "outside";
    if (bubble[2].x <= button[0].x) return "left";
    if (bubble[0].x >= button[2].x) return "right";
    if (bubble[0].y >= button[2].y) return "above";
    return bubble[2].y <= button[0].y ? "below" : "over it";
  }
  std::string hides;
};

TEST_F(HelpTooltips, StandBesideTheirButtonInsideThePicture) {
  const struct {
    const char *corner, *place, *side;
  } cases[] = {{"center", "Top", "above"},    {"center", "Right", "right"},  {"center", "Left", "left"},
               {"center", "Bottom", "below"}, {"topright", "Auto", "below"}, {"bottomleft", "Top", "above"},
               {"left", "Left", "right"},     {"right", "Right", "left"},    {"bottomright", "Left", "left"}};
  for (const auto& [corner, place, side] : cases) {
    ButtonHelpTooltip& help = Open(corner, place);
    EXPECT_EQ(SideOf(help), side) << corner << " " << place;
    int tails = 0;
    for (const char* tail : {"_tailTop", "_tailBottom", "_tailLeft", "_tailRight"})
      tails += help.ToolTip()->Object().FindChild(tail)->IsActive();
    EXPECT_EQ(tails, 1) << corner << " " << place;
    help.Hide();
    scene.Frames(2);
  }
}

TEST_F(HelpTooltips, TheirOwnerHearsWhenTheyShouldGo) {
  ButtonHelpTooltip& help = Open("center", "Top");
  help.OnButtonClick();
  Tap({5, 5});
  EXPECT_EQ(hides, "pressed beside ");
  Tap(MiddleOf(help.ToolTip()->Object()));
  EXPECT_EQ(hides, "pressed beside ") << "the bubble itself may be touched";
  PressBack();
  EXPECT_EQ(hides, "pressed beside beside ");
  EXPECT_EQ(Story(), "") << "only the bubble is left by the back key";
  Manager().Show<SimpleDialog>();
  EXPECT_EQ(hides, "pressed beside beside beside ") << "it would lie in front of the question";
  help.Object().SetActive(false);
  scene.Frames(2);
  EXPECT_FALSE(Scenes::Find<HelpTooltip>());
}

}  // namespace
}  // namespace game
