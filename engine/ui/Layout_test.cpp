#include "engine/ui/Layout.h"

#include <gtest/gtest.h>

#include <ctime>

#include "engine/testing/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"

namespace engine {
namespace {

struct Layouts : testing::Test {
  TestScene scene;
  SceneObject& canvas = scene.Add<Canvas>().Object();

  template <class Group> Group& AddGroup(Vec2 size) {
    SceneObject& object = SceneObject::Create("Group", canvas);
    object.Add<UiRect>().SetSizeDelta(size);
    return object.Add<Group>();
  }
  static UiRect& AddChild(Component& group, Vec2 size, Vec2 flexible = Vec2(-1)) {
    SceneObject& object = SceneObject::Create("Child", group.Object());
    UiRect& rect = object.Add<UiRect>();
    rect.SetSizeDelta(size);
    if (flexible != Vec2(-1)) object.Add<LayoutSize>().flexible = flexible;
    return rect;
  }
  // For every child that takes part: distance from the left and from the top, width, height.
  static std::string Places(const Component& group) {
    std::string text;
    const Rect outer = RectOf(group.Object())->Area();
    for (SceneObject* child : group.Object().Children()) {
      if (!child->IsActive() || child->IsEnding()) continue;
      const Rect area = RectOf(*child)->Area();
      const Vec2 low = Vec2(child->LocalPosition()) + area.min;
      for (float number : {low.x - outer.min.x, outer.min.y + outer.size.y - low.y - area.size.y, area.size.x}) {
        text += std::to_string(int(std::lround(number))) + " ";
      }
      text += std::to_string(int(std::lround(area.size.y))) + "\n";
    }
    return text;
  }
};

TEST_F(Layouts, RowSharesWhatIsLeft) {
  Row& row = AddGroup<Row>({600, 100});
  row.spacing = 10;
  row.padding.left = 20;
  row.childAlignment = Align::Center;
  AddChild(row, {100, 40});
  AddChild(row, {0, 40}, {1, -1});
  AddChild(row, {0, 40}, {2, 1});
  AddChild(row, {80, 40}).Object().SetActive(false);
  AddChild(row, {80, 40}).Object().Destroy();
  LayoutNow(*RectOf(row.Object()));
  EXPECT_EQ(Places(row), "20 30 100 40\n130 30 153 40\n293 0 307 100\n");
  row.Object().Add<FitContent>().width = true;
  row.Object().Add<LayoutSize>().minimum.x = 480;
  LayoutNow(*RectOf(row.Object()));
  EXPECT_EQ(Places(row), "20 30 100 40\n130 30 113 40\n253 0 227 100\n");
}

TEST_F(Layouts, RowShrinksWhatCanBeNarrower) {
  Row& row = AddGroup<Row>({300, 100});
  const UiRect &first = AddChild(row, {0, 40}), &second = AddChild(row, {0, 40});
  auto& size = first.Object().Add<LayoutSize>();
  size.minimum.x = 50;
  size.preferred.x = second.Object().Add<LayoutSize>().minimum.x = 200;
  LayoutNow(*RectOf(row.Object()));
  EXPECT_EQ(first.Size().x, 100);
  EXPECT_EQ(second.Size().x, 200);
}

TEST_F(Layouts, ALongTextLeavesRoomForOthers) {
  Row& row = AddGroup<Row>({600, 100});
  row.controlWidth = true;
  UiRect& rect = AddChild(row, {10, 40});
  rect.Object().Add<Text>().text = "A name that is much longer than anybody would have thought";
  rect.Object().Add<LayoutSize>().maximum.x = 150;
  scene.Frames();
  EXPECT_EQ(rect.Size().x, 150);
}

TEST_F(Layouts, TextGetsAsHighAsItsWidthAsksFor) {
  Column& column = AddGroup<Column>({300, 600});
  column.controlWidth = column.controlHeight = true;
  UiRect& rect = AddChild(column, {10, 10});
  Text& text = rect.Object().Add<Text>();
  text.text = "A long line that is broken into several, since the column is narrow";
  text.fontSize = 30;
  scene.Frames();
  EXPECT_NEAR(rect.Size().x, 300, 1);
  const float narrow = rect.Size().y;
  RectOf(column.Object())->SetSize({2000, 600});
  scene.Frames();
  EXPECT_NEAR(narrow, 5 * rect.Size().y, 3 * rect.Size().y);
  EXPECT_GT(narrow, 2 * rect.Size().y);
}

TEST_F(Layouts, GridFillsRowsFromTheTop) {
  Grid& grid = AddGroup<Grid>({350, 400});
  grid.spacing = {10, 20};
  for (int i = 0; i < 4; ++i) AddChild(grid, {0, 0});
  scene.Frames();
  EXPECT_EQ(Places(grid), "0 0 100 100\n110 0 100 100\n220 0 100 100\n0 120 100 100\n");
  grid.constraint = Grid::Constraint::FixedColumns;
  grid.childAlignment = Align::BottomRight;
  scene.Frames();
  EXPECT_EQ(Places(grid), "140 180 100 100\n250 180 100 100\n140 300 100 100\n250 300 100 100\n");
  grid.constraint = Grid::Constraint::FixedRows;
  AddChild(grid, {0, 0});
  scene.Frames();
  EXPECT_EQ(Places(grid), "30 180 100 100\n140 180 100 100\n250 180 100 100\n30 300 100 100\n140 300 100 100\n");
}

// A list scrolls to the end of its group, so the group's size must include the padding.
TEST_F(Layouts, GroupsAreAsLargeAsTheirContentWithItsEdges) {
  const auto look = [](LayoutGroup& group) {
    group.padding = {.left = 1, .right = 20, .top = 300, .bottom = 4000};
    auto& fit = group.Object().Add<FitContent>();
    fit.width = fit.height = true;
    for (int i = 0; i < 2; ++i) AddChild(group, {100, 100});
    LayoutNow(*RectOf(group.Object()));
    const Vec2 size = RectOf(group.Object())->Size();
    return std::to_string(int(size.x)) + " " + std::to_string(int(size.y)) + "\n" + Places(group);
  };
  Row& row = AddGroup<Row>({0, 0});
  Column& column = AddGroup<Column>({0, 0});
  Grid& grid = AddGroup<Grid>({0, 0});
  row.spacing = column.spacing = 7;
  grid.spacing = {7, 7};
  grid.constraint = Grid::Constraint::FixedColumns;
  EXPECT_EQ(look(row), "228 4400\n1 300 100 100\n108 300 100 100\n");
  EXPECT_EQ(look(column), "121 4507\n1 300 100 100\n1 407 100 100\n");
  EXPECT_EQ(look(grid), "228 4400\n1 300 100 100\n108 300 100 100\n");
}

TEST_F(Layouts, EachGroupIsAskedOnceHoweverDeepItLies) {
  SceneObject* inner = &canvas;
  for (int depth = 0; depth < 22; ++depth) {
    inner = &SceneObject::Create("Group", *inner);
    inner->Add<UiRect>();
    inner->Add<Column>();
    inner->Add<FitContent>().height = true;
  }
  const std::clock_t before = std::clock();
  scene.Frames();
  EXPECT_LT(std::clock() - before, CLOCKS_PER_SEC / 10) << "twice as much with each would be millions";
}

}  // namespace
}  // namespace engine
