#include "engine/animation/Animator.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "game/gui/TestGui.h"
#include "game/gui/widgets/controls/SetInteractable.h"
#include "game/gui/widgets/controls/SliderWrapper.h"
#include "game/gui/widgets/controls/ToggleView.h"
#include "game/gui/widgets/controls/ToggleWrapper.h"

namespace game {
namespace {

using Controls = GuiTest;

TEST_F(Controls, SlidersGoThroughAllTheirSteps) {
  SceneObject& row = Make(R"(Row center 600x100 SliderWrapper slider=slider textCurrentValue=value
  less left 100x100 Image Button clicked=OnLeftControl
  slider center 400x100 Slider max=1
  more right 100x100 Image Button clicked=OnRightControl
  value Text
)");
  const Ref<SliderWrapper> slider = row.Find<SliderWrapper>();
  int changes = 0;
  slider->onValueChanged += [&] { ++changes; };
  scene.Frames();
  const auto press = [&](const char* button, int times) {
    std::string values;
    for (int i = 0; i < times; ++i) {
      EXPECT_EQ(TapOn(button), "");
      scene.Frames(3);
      values += row.FindChild("value")->Find<Text>()->text + " ";
    }
    return values;
  };
  EXPECT_EQ(press("more", 11), "0.1 0.2 0.3 0.4 0.5 0.6 0.7 0.8 0.9 1 1 ");
  EXPECT_EQ(press("less", 11), "0.9 0.8 0.7 0.6 0.5 0.4 0.3 0.2 0.1 0 0 ");
  EXPECT_EQ(changes, 20);
  slider->Slider().SetRange(0, 10);
  slider->SetSliderValue(3.97f);
  EXPECT_EQ(slider->CurrentValue(), 3.9f);
  EXPECT_EQ(press("more", 1), "4.9 ");
  for (const KeyCode key : {KeyCode::Tab, KeyCode::Right, KeyCode::Right, KeyCode::Right, KeyCode::Left}) {
    Input::Current().Press(key, true);
    scene.Frames(2);
    Input::Current().Press(key, false);
    scene.Frames(2);
  }
  EXPECT_EQ(slider->CurrentValue(), 6.9f) << "by keys alone";
}

TEST_F(Controls, SwitchesMoveByATapAnywhere) {
  SceneObject& row = Make(R"(Row center 600x100 Image ToggleWrapper slider=slider minValueLabel=off maxValueLabel=on
  off left Text "off" touchable=false
  slider center Slider
  on right Text "on" touchable=false
)");
  const Ref<ToggleWrapper> wrapper = row.Find<ToggleWrapper>();
  std::string story;
  wrapper->ValueChanged += [&](bool on) { story += on ? "on " : "off "; };
  Tap(Vec2(row.Position()) + Vec2(290, 0));
  wrapper->SetCurrentValue(true);
  wrapper->SetQuietly(false);
  wrapper->SetCurrentValue(true);
  Settle();
  EXPECT_EQ(story, "on on ");
  EXPECT_EQ(row.FindInChildren<Slider>()->Value(), 1);
  EXPECT_EQ(row.FindChild("off")->Find<Text>()->color.a, 0.5f);
}

TEST_F(Controls, ADeadButtonIsGrey) {
  SceneObject& row = Make("Row center 100x100 Image Button GreyOut\n");
  for (const bool isAlive : {false, true}) {
    SetInteractable(*row.Find<engine::Button>(), isAlive);
    EXPECT_EQ(row.Find<GreyOut>()->IsEnabled(), !isAlive);
  }
}

TEST_F(Controls, ATabShowsWhatWasChosenWhileItWasHidden) {
  SceneObject& tab = Make("Tab 200x100 Image Toggle Animator controller=Gui/Tab ToggleAnimatorController\n");
  for (const bool on : {true, false}) {
    tab.SetActive(false);
    tab.Find<Toggle>()->SetQuietly(on);
    tab.SetActive(true);
    EXPECT_EQ(tab.Find<Animator>()->GetFloat("On"), on);
  }
}

TEST_F(Controls, MenusAreOneGroup) {
  SceneObject& menu = Make(R"(Menu ToggleGroup MenuItems
  one Toggle ToggleView
  two Toggle ToggleView
)");
  std::string story;
  for (const Ref<ToggleView>& item : menu.FindAllInChildren<ToggleView>())
    item->eActivateToggle += [&story, item = item.Get()] { story += item->Object().name + " "; };
  for (const char* name : {"one", "two", "one"}) menu.FindChild(name)->Find<ToggleView>()->ActivateToggle();
  EXPECT_EQ(story, "one two one ");
  EXPECT_FALSE(menu.FindChild("two")->Find<Toggle>()->IsOn());
}

TEST_F(Controls, MenusUnfoldBelowTheirToggle) {
  SceneObject& top = Make(R"(Top center 300x100 Image Toggle CustomDropdown subMenu=menu arrow=arrow speed=0.5
  arrow right 40x40
  menu bottom 0,-200 300x200 pivot=0.5,1 Mask ToggleGroup MenuItems Column padding=[0 0 10 5] spacing=2
    item 300x40 times=4 Image Toggle
)");
  const SceneObject& menu = *top.FindChild("menu");
  const auto state = [&] {
    std::string on;
    for (const Ref<Toggle>& item : menu.FindAllInChildren<Toggle>()) on += item->IsOn() ? "x" : "-";
    return on + " " + std::to_string(std::lround(RectOf(menu)->Size().y));
  };
  EXPECT_EQ(state(), "---- 0");
  top.Find<Toggle>()->Set(true);
  EXPECT_EQ(state(), "x--- 183");
  menu.Children()[2]->Find<Toggle>()->Set(true);
  menu.Children()[2]->Find<Toggle>()->Set(false);
  EXPECT_EQ(state(), "--x- 183") << "one is always on";
  top.Find<Toggle>()->Set(false);
  scene.Run(0.1);
  EXPECT_LT(RectOf(menu)->Size().y, 183);
  EXPECT_GT(RectOf(menu)->Size().y, 0);
  scene.Run(0.2);
  EXPECT_EQ(state(), "---- 0");
}

TEST_F(Controls, ListsOfOptionsUnfoldOnTheScreen) {
  SceneObject& panel =
      Make("Panel fill\n  high topleft 0,40 480x108 Dropdown\n  low bottomleft 0,40 480x108 Dropdown\n");
  for (const char* name : {"high", "low"}) {
    Dropdown& dropdown = *panel.FindChild(name)->Find<Dropdown>();
    for (const std::size_t count : {2u, 30u}) {
      dropdown.options.assign(count, "option");
      scene.Frames(5);
      EXPECT_EQ(TapOn(name), "");
      scene.Frames(4);
      EXPECT_TRUE(dropdown.list->Object().IsActive());
      EXPECT_LT(dropdown.list->Size().y, 200) << "not all at once";
      Settle();
      EXPECT_GE(dropdown.list->WorldCorners()[0].y, 0) << name;
      EXPECT_EQ(dropdown.list->Size().y, count == 2 ? 2 * 96 + 12 + 20 : 440) << name;
      Tap(Vec2(dropdown.Object().Position()));
      Settle();
      EXPECT_FALSE(dropdown.list->Object().IsActive());
      EXPECT_GT(dropdown.Object().FindChild("turning/arrow")->Up().y, 0.9f) << "the arrow is back, too";
    }
  }
}

}  // namespace
}  // namespace game
