#include "engine/ui/Pointer.h"

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/Hand.h"
#include "engine/ui/UiTest.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

std::string story;

// Writes down what it receives.
struct Witness : Component, PointerDown, PointerUp, PointerClick {
  std::function<void()> whenPressed;
  void Note(std::string_view what) { story += Object().name + " " + std::string(what) + ", "; }
  void OnPointerDown(PointerEvent&) override {
    Note("down");
    if (whenPressed) whenPressed();
  }
  void OnPointerUp(PointerEvent&) override { Note("up"); }
  void OnPointerClick(PointerEvent&) override { Note("click"); }
};

struct DragWitness : Witness, PointerBeginDrag, PointerDrag, PointerEndDrag {
  void OnBeginDrag(PointerEvent&) override { Note("begins"); }
  void OnDrag(PointerEvent& pointer) override { Note("drag " + std::to_string(int(pointer.delta.x))); }
  void OnEndDrag(PointerEvent&) override { Note("ends"); }
};

struct PointerTest : UiTest {
  PointerTest() { story.clear(); }

  std::string Story(int frames = 1) {
    scene.Frames(frames);
    return std::exchange(story, {});
  }
  std::string HitsAt(Vec2 point) {
    std::string names;
    for (const UiHit& hit : PointerModule::Current().HitsAt(point)) names += hit.object->name + " ";
    return names;
  }
};

TEST_F(PointerTest, SeveralFingersAtOnce) {
  Add<Witness>("A", {{0, 0}, {100, 100}});
  Add<Witness>("B", {{200, 0}, {100, 100}});
  scene.Frames();
  input.Land(0, {50, 50});
  EXPECT_EQ(Story(), "A down, ");
  input.Land(1, {250, 50});
  EXPECT_EQ(Story(), "B down, ");
  input.Lift(0);
  input.Move(1, {260, 50});
  EXPECT_EQ(Story(), "A up, A click, ");
  input.Move(1, {150, 50});
  input.Lift(1);
  EXPECT_EQ(Story(2), "B up, ");
  input.Land(0, {50, 50});
  scene.Frames();
  input.Cancel(0);
  EXPECT_EQ(Story(2), "A down, A up, ") << "a call came in";
}

TEST_F(PointerTest, AFingerCanPressWhatHasComeUnderItSinceItLanded) {
  Add<Witness>("Back", {{0, 0}, {200, 200}});
  CanvasGroup& group = Add<Witness>("Front", {{0, 0}, {100, 100}}).Object().Add<CanvasGroup>();
  group.blocksTouches = false;
  scene.Frames();
  input.Land(0, {50, 50});
  EXPECT_EQ(Story(), "Back down, ");
  group.blocksTouches = true;
  EXPECT_EQ(Story(2), "") << "not by itself";
  PointerModule::Current().PressAgain(0);
  input.Lift(0);
  EXPECT_EQ(Story(2), "Back up, Front down, Front up, Front click, ");
}

TEST_F(PointerTest, NothingInAClosingScreenIsClicked) {
  Add<Witness>("Weapon", {{0, 0}, {100, 100}});
  scene.Frames();
  input.Land(0, {50, 50});
  EXPECT_EQ(Story(), "Weapon down, ");
  canvas.Add<CanvasGroup>().interactable = false;
  input.Lift(0);
  EXPECT_EQ(Story(), "Weapon up, ") << "the finger was there before";
  input.Tap({50, 50});
  EXPECT_EQ(Story(2), "Weapon down, Weapon up, ");
}

TEST_F(PointerTest, AMouseThatTheWindowHoldsPressesNothing) {
  Add<Witness>("Button", {{0, 0}, {100, 100}});
  scene.Frames();
  input.mouseTouches = false;
  input.MoveMouse({50, 50});
  input.Press(MouseButton::Left, true);
  EXPECT_EQ(Story(2), "Button down, ");
  input.cursorLocked = true;
  EXPECT_EQ(Story(), "Button up, ");
  input.Press(MouseButton::Left, false);
  scene.Frames();
  input.Press(MouseButton::Left, true);
  EXPECT_EQ(Story(), "");
  input.Press(MouseButton::Left, false);
  input.cursorLocked = false;
  EXPECT_EQ(Story(), "");
  input.Press(MouseButton::Left, true);
  EXPECT_EQ(Story(), "Button down, ");
  input.Press(MouseButton::Left, false);
  EXPECT_EQ(Story(), "Button up, Button click, ") << "as soon as it is free";
}

TEST_F(PointerTest, OnlyTheLeftMouseButtonBuys) {
  Add<Witness>("Buy", {{0, 0}, {100, 100}});
  scene.Frames();
  input.MoveMouse({50, 50});
  const auto click = [&](MouseButton button) {
    input.Press(button, true);
    scene.Frames();
    input.Press(button, false);
    return Story();
  };
  EXPECT_EQ(click(MouseButton::Right), "");
  EXPECT_EQ(click(MouseButton::Middle), "");
  EXPECT_EQ(click(MouseButton::Left), "Buy down, Buy up, Buy click, ");
}

TEST_F(PointerTest, ListsScrollUnderTheirButtons) {
  DragWitness& list = Add<DragWitness>("List", {{0, 0}, {500, 500}});
  Add<Witness>("Button", {{0, 0}, {100, 100}}, list.Object());
  Add<Witness>("Other", {{600, 0}, {100, 100}});
  scene.Frames();
  input.Land(0, {50, 50});
  EXPECT_EQ(Story(), "Button down, ");
  input.Move(0, {55, 50});
  EXPECT_EQ(Story(), "");
  input.Move(0, {70, 50});
  input.Tap({650, 50});
  EXPECT_EQ(Story(), "List begins, Button up, List drag 15, Other down, ");
  EXPECT_EQ(Story(), "Other up, Other click, ");
  input.Lift(0);
  EXPECT_EQ(Story(), "List ends, ");
}

TEST_F(PointerTest, ReceiversMayDestroyEachOtherAndThemselves) {
  Witness& first = Add<Witness>("First", {{0, 0}, {100, 100}});
  Witness& second = first.Object().Add<Witness>();
  first.whenPressed = [&] { second.Object().DestroyNow(); };
  Add<Witness>("Other", {{200, 0}, {100, 100}});
  scene.Frames();
  input.Tap({50, 50});
  input.Tap({250, 50});
  EXPECT_EQ(Story(3), "First down, Other down, Other up, Other click, ");

  Witness& closing = Add<Witness>("Closing", {{0, 0}, {100, 100}});
  closing.whenPressed = [&] { canvas.SetActive(false); };
  scene.Frames();
  input.Tap({50, 50});
  EXPECT_EQ(Story(3), "Closing down, ");
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(PointerTest, HitsAreWhatOneSees) {
  Witness& back = Add<Witness>("Back", {{0, 0}, {400, 400}});
  Witness& front = Add<Witness>("Front", {{0, 0}, {200, 200}});
  Witness& inner = Add<Witness>("Inner", {{0, 0}, {300, 300}}, front.Object());
  scene.Frames();
  EXPECT_EQ(HitsAt({50, 50}), "Inner Front Back ");
  EXPECT_EQ(HitsAt({250, 250}), "Inner Back ");

  front.Object().Add<Mask>();
  scene.Frames();
  EXPECT_EQ(HitsAt({250, 250}), "Back ");
  CanvasGroup& group = front.Object().Add<CanvasGroup>();
  inner.Object().Add<CanvasGroup>();
  group.SetAlpha(0);
  scene.Frames();
  EXPECT_EQ(HitsAt({50, 50}), "Inner Front Back ");
  group.blocksTouches = false;
  scene.Frames();
  EXPECT_EQ(HitsAt({50, 50}), "Back ");
  group.blocksTouches = true;
  Canvas& part = front.Object().Add<Canvas>();
  inner.Object().Add<Canvas>().overrideSorting = true;
  part.Enable(false);
  scene.Frames();
  EXPECT_EQ(HitsAt({50, 50}), "Back ") << "what is inside goes with it";
  part.Enable(true);
  part.takesTouches = false;
  scene.Frames();
  EXPECT_EQ(HitsAt({50, 50}), "Inner Back ") << "names over heads are in nobody's way";
  part.takesTouches = true;

  Canvas& raised = back.Object().Add<Canvas>();
  raised.overrideSorting = true;
  raised.sortingOrder = 1;
  scene.Frames();
  EXPECT_EQ(HitsAt({50, 50}), "Back Inner Front ");
  raised.Enable(false);
  inner.Object().Find<Image>()->touchable = false;
  scene.Frames();
  EXPECT_EQ(HitsAt({50, 50}), "Front ");
}

TEST_F(PointerTest, AMaskHidesWhatReachesOverAnyOfItsSides) {
  Witness& window = Add<Witness>("Window", {{100, 100}, {100, 100}});
  window.Object().Add<Mask>();
  Witness& list = Add<Witness>("List", {{-100, -100}, {300, 300}}, window.Object());
  list.Object().Add<Mask>();
  Add<Witness>("Row", {{0, 0}, {300, 300}}, list.Object());
  scene.Frames();
  EXPECT_EQ(HitsAt({150, 150}), "Row List Window ");
  for (const Vec2 beside : {Vec2(50, 150), Vec2(250, 150), Vec2(150, 50), Vec2(150, 250)})
    EXPECT_EQ(HitsAt(beside), "") << beside.x << " " << beside.y;
  for (const UiVertex& drawn : UiDrawings::Current().overlay.vertices)
    EXPECT_LT(glm::distance(glm::clamp(drawn.position, Vec2(100), Vec2(200)), drawn.position), 0.01f);
}

TEST_F(PointerTest, ThingsOfTheSceneStandBehindTheUi) {
  SceneObject& eye = SceneObject::Create("Eye");
  eye.Add<Camera>();
  eye.Add<SceneTouches>();
  for (float distance : {8.0f, 5.0f}) {
    SceneObject& crate = SceneObject::Create("Crate" + std::to_string(int(distance)));
    crate.Add<BoxCollider>();
    crate.SetPosition({0, 0, distance});
  }
  Add<Witness>("Button", {{900, 500}, {100, 100}});
  scene.Frames();
  EXPECT_EQ(HitsAt({960, 540}), "Button Crate5 Crate8 ");
  const std::vector<UiHit> hits = PointerModule::Current().HitsAt({960, 540});
  EXPECT_TRUE(hits[0].canvas);
  EXPECT_FALSE(hits[1].canvas);
  EXPECT_NEAR(hits[1].distance, 4.4f, 0.01f);
}

TEST_F(PointerTest, WorldCanvasesAreDrawnButNotTouched) {
  Canvas& card = scene.Add<Canvas>("Card");
  card.mode = Canvas::Mode::World;
  RectOf(card.Object())->SetSize({200, 100});
  card.Object().SetPosition({1, 2, 3});
  card.Object().SetLocalScale(Vec3(0.01f));
  Add<Witness>("Face", {{0, 0}, {200, 100}}, card.Object());
  scene.Frames();
  EXPECT_EQ(HitsAt({0, 0}), "");
  ASSERT_EQ(UiDrawings::Current().worlds.size(), 1u);
  EXPECT_EQ(UiDrawings::Current().worlds[0].toWorld, card.Object().ToWorld());
  EXPECT_EQ(UiDrawings::Current().worlds[0].drawing.vertices.at(0).position, Vec2(-100, -50));
  EXPECT_TRUE(UiDrawings::Current().overlay.vertices.empty());
}

TEST_F(PointerTest, NothingIsDrawnBehindASolidPictureThatFillsTheScreen) {
  Add<Witness>("Behind", {{0, 0}, {100, 100}});
  Image& ground = *Add<Witness>("Ground", {{0, 0}, {9000, 9000}}).Object().Find<Image>();
  ground.isSolid = true;
  scene.Frames();
  EXPECT_TRUE(UiDrawings::Current().overlay.hidesScene);
  EXPECT_EQ(UiDrawings::Current().overlay.vertices.size(), 6u);
  ground.color.a = 0.9f;
  scene.Frames();
  EXPECT_FALSE(UiDrawings::Current().overlay.hidesScene);
  EXPECT_EQ(UiDrawings::Current().overlay.vertices.size(), 12u);
}

TEST_F(PointerTest, AHandSaysWhyItCannotTap) {
  Button& button = Add<Button>("Ok", {{0, 0}, {100, 100}});
  int clicks = 0;
  button.clicked += {&button, [&] { ++clicks; }};
  scene.Frames();
  EXPECT_EQ(TapOn("Ok"), "");
  scene.Frames(2);
  EXPECT_EQ(clicks, 1);
  CanvasGroup& group = canvas.Add<CanvasGroup>();
  group.interactable = false;
  EXPECT_EQ(TapOn("Test/Ok"), "Test/Ok is not interactable");
  input.Tap({50, 50});
  scene.Frames(2);
  EXPECT_EQ(clicks, 1) << "nor can anybody else";
  Add<Witness>("Dialog", {{0, 0}, {900, 900}});
  scene.Frames();
  EXPECT_EQ(TapOn("Ok"), "Ok is covered by Test/Dialog");
  EXPECT_EQ(TapOn("Yes"), "Yes is nowhere");
}

}  // namespace
}  // namespace engine
