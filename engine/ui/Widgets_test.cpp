#include "engine/ui/Widgets.h"

#include <set>

#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiTest.h"

namespace engine {
namespace {

struct Widgets : UiTest {
  std::string story;

  template <class T, class Value> void Listen(T& widget, Event<Value>& event) {
    event += {&widget, [this, &widget](Value value) {
                story += widget.Object().name + " ";
                if constexpr (std::is_same_v<Value, std::string>) {
                  story += value + ", ";
                } else {
                  story += std::to_string(int(value * 10)) + ", ";
                }
              }};
  }
  std::string Story() { return std::exchange(story, {}); }
  void Tap(Vec2 at) {
    input.Tap(at);
    scene.Frames(3);
  }
  // A list of this height, of which one sees 300 units, from its top on.
  ScrollView& AddList(float height) {
    ScrollView& view = Add<ScrollView>("View", {{0, 0}, {300, 300}});
    view.content = RectOf(Add<Image>("Content", {{0, 0}, {300, height}}, view.Object()).Object());
    view.SetPosition({0, 1});
    scene.Frames(2);
    return view;
  }
};

TEST_F(Widgets, GroupKeepsOneToggleOn) {
  ToggleGroup& group = canvas.Add<ToggleGroup>();
  Toggle* toggles[3];
  for (int i = 0; i < 3; ++i) {
    toggles[i] = &Add<Toggle>("T" + std::to_string(i), {{i * 100, 0}, {90, 90}});
    toggles[i]->SetGroup(group);
    Listen(*toggles[i], toggles[i]->changed);
  }
  toggles[0]->Set(true);
  toggles[0]->Set(true);
  EXPECT_EQ(Story(), "T0 10, ");
  scene.Frames();
  Tap({150, 50});
  EXPECT_EQ(Story(), "T0 0, T1 10, ");
  Tap({150, 50});
  toggles[1]->Set(false);
  EXPECT_EQ(Story(), "");
  toggles[2]->SetQuietly(true);
  EXPECT_EQ(Story(), "");
  EXPECT_EQ(group.On().size(), 1u);
  toggles[0]->interactable = false;
  Tap({50, 50});
  EXPECT_EQ(Story(), "") << "it is locked";
  group.SetAllOff();
  EXPECT_EQ(Story(), "T2 0, ");
  toggles[2]->changed.Raise(true);
  EXPECT_EQ(Story(), "T2 10, ");
  for (int taps = 0; taps < 2; ++taps) Tap({150, 50});
  EXPECT_EQ(Story(), "T1 10, ") << "one is on again, and stays so";
  group.allowAllOff = true;
  Tap({150, 50});
  EXPECT_EQ(Story(), "T1 0, ");
}

TEST_F(Widgets, ShowWhetherTheyCanBePressed) {
  Button& button = Add<Button>("Button", {{0, 0}, {100, 100}});
  CanvasGroup& group = canvas.Add<CanvasGroup>();
  const auto isDim = [&] {
    scene.Run(0.3);
    return button.Object().Find<Image>()->Tint().a < 1;
  };
  EXPECT_FALSE(isDim());
  group.interactable = false;
  EXPECT_TRUE(isDim());
  group.dimsWidgets = false;
  EXPECT_FALSE(isDim()) << "or all would blink while a screen opens";
  button.interactable = false;
  EXPECT_TRUE(isDim());
  group.interactable = true;
  button.clicked += [this] { story += "clicked "; };
  Tap({50, 50});
  EXPECT_EQ(Story(), "");
  button.interactable = true;
  Tap({50, 50});
  EXPECT_EQ(Story(), "clicked ");
}

TEST_F(Widgets, FadeWithAllThatTheyStandIn) {
  CanvasGroup& outer = Add<CanvasGroup>("Outer", {{0, 0}, {200, 200}});
  CanvasGroup& inner = Add<CanvasGroup>("Inner", {{0, 0}, {100, 100}}, outer.Object());
  for (CanvasGroup* group : {&outer, &inner}) group->SetAlpha(0.5f);
  scene.Frames();
  const UiMesh& drawn = UiDrawings::Current().overlay.vertices;
  ASSERT_EQ(drawn.size(), 12u);
  EXPECT_NEAR(drawn.front().rgba >> 24, 255 / 2, 1);
  EXPECT_NEAR(drawn.back().rgba >> 24, 255 / 4, 1);
}

TEST_F(Widgets, SliderKeepsWithinItsRange) {
  Slider& slider = Add<Slider>("S", {{0, 0}, {100, 20}});
  Listen(slider, slider.changed);
  slider.SetRange(0, 10);
  slider.Set(30);
  slider.Set(10);
  slider.SetRange(0, 5);
  slider.SetQuietly(-4);
  slider.Set(NAN);
  EXPECT_EQ(Story(), "S 100, S 50, ");
  scene.Frames();
  input.Land(0, {20, 10});
  scene.Frames();
  input.Move(0, {400, 10});
  scene.Frames(2);
  EXPECT_EQ(Story(), "S 10, S 50, ");
  slider.interactable = false;
  input.Move(0, {50, 10});
  scene.Frames();
  EXPECT_EQ(Story(), "");
}

TEST_F(Widgets, ButtonInAScrollViewClicksOrScrolls) {
  ScrollView& view = AddList(900);
  Button& button = Add<Button>("Button", {{0, 0}, {300, 900}}, view.content->Object());
  Button& other = Add<Button>("Other", {{500, 0}, {100, 100}});
  for (Button* one : {&button, &other}) one->clicked += {one, [this, one] { story += one->Object().name + ", "; }};
  scene.Frames(2);
  EXPECT_EQ(view.Position(), Vec2(0, 1));
  Tap({100, 100});
  EXPECT_EQ(Story(), "Button, ");

  input.Land(0, {100, 50});
  scene.Frames();
  input.Move(0, {100, 170});
  input.Tap({550, 50});
  scene.Frames(3);
  EXPECT_NEAR(view.Position().y, 1 - 120 / 600.0f, 0.001f);
  input.Lift(0);
  scene.Frames(2);
  EXPECT_EQ(Story(), "Other, ");
}

TEST_F(Widgets, AFingerStopsAListThatGlides) {
  ScrollView& view = AddList(9000);
  const auto flick = [&](double secondsHeld) {
    input.Land(0, {100, 50});
    for (int frame = 0; frame < 6; ++frame, scene.Frames()) input.Move(0, {100, 50 + 30 * frame});
    scene.Run(secondsHeld);
    input.Lift(0);
  };
  const auto hasMoved = [&] {
    scene.Frames(2);
    const float before = view.Position().y;
    scene.Frames(4);
    return view.Position().y != before;
  };
  flick(0);
  EXPECT_TRUE(hasMoved());
  input.Land(0, {100, 50});
  EXPECT_FALSE(hasMoved());
  input.Lift(0);
  flick(0.3);
  EXPECT_FALSE(hasMoved()) << "it stays where it was put";
  flick(0);
  scene.Run(4);
  EXPECT_FALSE(hasMoved()) << "it comes to rest by itself";
}

TEST_F(Widgets, ListsGiveWayAtTheirEdgesAndSpringBack) {
  ScrollView& view = AddList(900);
  const float atTheTop = view.content->AnchoredPosition().y;
  input.Land(0, {100, 280});
  scene.Frames();
  input.Move(0, {100, -20});  // pulls the list over its edge by the view's whole height
  scene.Frames(2);
  EXPECT_NEAR(view.content->AnchoredPosition().y, atTheTop - 0.3548f * 300, 0.1f);
  input.Lift(0);
  scene.Run(1);
  EXPECT_EQ(view.content->AnchoredPosition().y, atTheTop);

  const auto press = [&](KeyCode key) {
    input.Press(key, true);
    scene.Frames();
    input.Press(key, false);
    scene.Run(1);
  };
  input.MoveMouse({100, 100});
  input.Scroll({0, -2});
  scene.Run(1);
  EXPECT_NEAR(view.Position().y, 1 - 120 / 600.0f, 0.01f);
  constexpr std::pair<KeyCode, float> keys[] = {{KeyCode::End, 0},    {KeyCode::PageUp, 480},   {KeyCode::Up, 495},
                                                {KeyCode::Home, 600}, {KeyCode::PageDown, 120}, {KeyCode::Down, 105}};
  for (const auto& [key, place] : keys) {
    press(key);
    EXPECT_NEAR(view.Position().y, place / 600, 0.01f) << int(key);
  }

  view.content->SetSizeDelta({900, 300});
  input.Scroll({0, -2});
  scene.Run(1);
  EXPECT_NEAR(view.Position().x, 120 / 600.0f, 0.01f) << "a wheel has one direction, whichever the list has";
  view.content->SetSizeDelta({300, 100});
  scene.Frames();
  EXPECT_EQ(view.content->WorldCorners()[1].y, 300) << "a short list begins at the top";
}

TEST_F(Widgets, AListThatWasHiddenUnderTheFingerIsFreeOfIt) {
  ScrollView& view = AddList(9000);
  const float atTheTop = view.content->AnchoredPosition().y;
  input.Land(0, {100, 280});
  scene.Frames();
  input.Move(0, {100, 80});
  scene.Frames(2);
  EXPECT_LT(view.content->AnchoredPosition().y, atTheTop - 10);
  view.Object().SetActive(false);
  input.Lift(0);
  scene.Frames(2);
  view.Object().SetActive(true);
  scene.Run(1);
  EXPECT_NEAR(view.content->AnchoredPosition().y, atTheTop, 0.1f) << "it isn't held beyond its edge";
}

TEST_F(Widgets, AShadowFallsBehindAndABurstEnds) {
  Add<Shadow>("Box", {{100, 100}, {50, 50}}).offset = {3, -5};
  scene.Frames();
  const UiMesh& drawn = UiDrawings::Current().overlay.vertices;
  ASSERT_EQ(drawn.size(), 12u);
  EXPECT_EQ(drawn[0].position, Vec2(103, 95));
  EXPECT_EQ(drawn[6].position, Vec2(100, 100));

  SceneObject& object = SceneObject::Create("Burst", canvas);
  object.Add<UiRect>();
  UiParticles& burst = object.Add<UiParticles>();
  for (const bool isStopped : {false, true}) {
    burst.Play();
    scene.Run(burst.seconds / 2);
    EXPECT_GT(drawn.size(), 12u);
    const UiMesh before = drawn;
    scene.Frames();
    const auto isNear = [](const UiVertex& a, const UiVertex& b) { return glm::distance(a.position, b.position) < 10; };
    EXPECT_TRUE(std::ranges::equal(before, drawn, isNear)) << "each star keeps its way";
    isStopped ? burst.Stop() : scene.Run(burst.seconds);
    scene.Frames();
    EXPECT_EQ(drawn.size(), 12u);
  }
}

TEST_F(Widgets, ANewColourKeepsWhatHasFaded) {
  Image& image = Add<Image>("Icon", {{0, 0}, {100, 100}});
  image.FadeAlpha(0.25f, 0);
  image.FadeColor({1, 0, 0, 1}, 0, /*alphaToo=*/false);
  EXPECT_EQ(image.Tint(), (Color{1, 0, 0, 0.25f}));
  image.FadeAlpha(1, 1);
  scene.Run(0.2);
  EXPECT_NEAR(image.Tint().a, 0.4f, 0.02f) << "by and by";
}

TEST_F(Widgets, AButtonThatWasHiddenWhilePressedIsAsBefore) {
  SceneObject& button = Add<Button>("Button", {{0, 0}, {100, 100}}).Object();
  const Color usual = button.Find<Image>()->Tint();
  scene.Frames();
  input.Land(0, {50, 50});
  scene.Run(0.3);
  EXPECT_NE(button.Find<Image>()->Tint(), usual);
  input.Move(0, {300, 50});
  scene.Run(0.3);
  EXPECT_EQ(button.Find<Image>()->Tint(), usual) << "the finger has left it";
  input.Lift(0);
  scene.Frames(2);
  input.Land(0, {50, 50});
  scene.Run(0.3);
  button.SetActive(false);
  input.Lift(0);
  scene.Frames(2);
  button.SetActive(true);
  scene.Run(0.3);
  EXPECT_EQ(button.Find<Image>()->Tint(), usual);
}

TEST_F(Widgets, BarsFillFromTheirSide) {
  Image& bar = Add<Image>("Bar", {{0, 0}, {100, 100}});
  bar.draw = Image::Draw::Filled;
  bar.SetFillAmount(0.25f);
  using enum Image::Side;
  using enum Image::Fill;
  const struct {
    Image::Fill fill;
    Image::Side from;
    Vec2 low, high;
  } cases[] = {{Horizontal, Left, {0, 0}, {25, 100}},
               {Horizontal, Right, {75, 0}, {100, 100}},
               {Vertical, Bottom, {0, 0}, {100, 25}},
               {Vertical, Top, {0, 75}, {100, 100}},
               // Clockwise, as a clock's hand goes.
               {Radial, Top, {50, 50}, {100, 100}},
               {Radial, Right, {50, 0}, {100, 50}},
               {Radial, Bottom, {0, 0}, {50, 50}},
               {Radial, Left, {0, 50}, {50, 100}}};
  for (const auto& [fill, from, low, high] : cases) {
    bar.fill = fill;
    bar.fillFrom = from;
    UiMesh mesh;
    bar.Build(mesh);
    Vec2 least(1000), most(-1000);
    for (const UiVertex& vertex : mesh) {
      least = glm::min(least, vertex.position);
      most = glm::max(most, vertex.position);
    }
    EXPECT_EQ(std::pair(glm::round(least), glm::round(most)), std::pair(low, high)) << int(fill) << " " << int(from);
  }
}

TEST_F(Widgets, TheBordersOfAFrameKeepTheirSize) {
  Image& frame = Add<Image>("Frame", {{0, 0}, {200, 200}});
  Sprite picture;
  picture.pixels = {{0, 0}, {64, 64}};
  picture.border = {10, 5, 30, 15};  // left, top, right, bottom
  frame.sprite = picture;
  UiMesh mesh;
  frame.Build(mesh);
  std::set<float> x, y;
  for (const UiVertex& vertex : mesh) {
    x.insert(vertex.position.x);
    y.insert(vertex.position.y);
  }
  EXPECT_EQ(x, (std::set<float>{0, 10, 170, 200}));
  EXPECT_EQ(y, (std::set<float>{0, 15, 195, 200}));
}

TEST_F(Widgets, APictureKeepsItsProportions) {
  Image& image = Add<Image>("Icon", {{0, 0}, {100, 100}});
  Sprite icon;
  icon.pixels = {{0, 0}, {64, 32}};
  image.sprite = icon;
  image.keepAspect = true;
  UiMesh mesh;
  image.Build(mesh);
  const auto [low, high] = std::ranges::minmax(mesh, {}, [](const UiVertex& corner) { return corner.position.y; });
  EXPECT_EQ(high.position.y - low.position.y, 50);
}

TEST_F(Widgets, AFrameCoversItsAreaOnceHoweverSmallItIs) {
  Sprite frame;
  frame.pixels = {{0, 0}, {30, 30}};
  frame.border = Vec4(10);
  for (const float side : {100.0f, 12.0f}) {
    Image& image = Add<Image>("Frame", {{0, 0}, {side, side}});
    image.sprite = frame;
    UiMesh mesh;
    image.Build(mesh);
    float covered = 0;
    for (std::size_t i = 0; i + 2 < mesh.size(); i += 3) {
      const Vec2 a = mesh[i + 1].position - mesh[i].position, b = mesh[i + 2].position - mesh[i].position;
      covered += std::abs(a.x * b.y - a.y * b.x) / 2;
    }
    EXPECT_NEAR(covered, side * side, 0.1f);
  }
}

TEST_F(Widgets, DropdownOffersItsOptions) {
  Dropdown& dropdown = Add<Dropdown>("D", {{0, 500}, {200, 50}});
  Image& list = Add<Image>("List", {{0, 200}, {200, 300}});
  list.Object().Add<Column>();
  Toggle& row = Add<Toggle>("Row", {{0, 0}, {200, 50}}, list.Object());
  SceneObject::Create("Label", row.Object()).Add<Text>();
  dropdown.caption = Add<Image>("Caption", {{0, 0}, {1, 1}}, dropdown.Object()).Object().Parent()->Add<Text>();
  dropdown.list = RectOf(list.Object());
  dropdown.item = RectOf(row.Object());
  dropdown.options = {"easy", "normal", "hard"};
  Listen(dropdown, dropdown.changed);
  list.Object().SetActive(false);
  dropdown.Set(0);
  dropdown.Set(7);
  EXPECT_EQ(Story(), "D 20, ");
  scene.Frames();
  Tap({100, 525});
  EXPECT_TRUE(list.Object().IsActive());
  Tap({100, 425});  // the second row
  EXPECT_EQ(Story(), "D 10, ");
  EXPECT_EQ(dropdown.caption->text, "normal");
  EXPECT_FALSE(list.Object().IsActive());
  Tap({100, 525});
  std::string marks;
  for (const Ref<Toggle>& each : list.Object().FindAllInChildren<Toggle>()) marks += each->IsOn() ? 'x' : '-';
  EXPECT_EQ(marks, "-x-");
  Tap({900, 900});
  EXPECT_FALSE(list.Object().IsActive());
  EXPECT_EQ(Story(), "");
}

TEST_F(Widgets, FieldTakesWhatIsTyped) {
  InputField& field = Add<InputField>("F", {{0, 0}, {200, 50}});
  field.characterLimit = 4;
  Listen(field, field.changed);
  Listen(field, field.ended);
  field.label = Add<Text>("Label", {{0, 0}, {200, 50}}, field.Object());
  field.hint = Add<Text>("Hint", {{0, 0}, {200, 50}}, field.Object());
  scene.Frames();
  field.Focus(true);
  Tap({900, 900});
  EXPECT_EQ(Story(), "F , ") << "who taps elsewhere has done with it";
  EXPECT_TRUE(field.hint->IsEnabled());
  input.Type("lost");
  scene.Frames();
  Tap({100, 25});
  EXPECT_TRUE(field.IsFocused());
  input.Type("A ж\n\x7F");
  std::set<std::string> seen;
  for (int frame = 0; frame < 60; ++frame, seen.insert(field.label->text)) scene.Frames();
  EXPECT_EQ(seen, (std::set<std::string>{"A ж", "A ж|"})) << "a caret blinks";
  input.Type("\b\bx\bnnabel");
  scene.Frames();
  input.Type("x");  // the field is full
  scene.Frames();
  input.Press(KeyCode::Enter, true);
  scene.Frames();
  EXPECT_EQ(Story(), "F A ж, F Anna, F Anna, ");
  EXPECT_FALSE(field.IsFocused() || field.hint->IsEnabled());
  EXPECT_EQ(field.label->text, "Anna") << "without a caret";
  field.Focus(true);
  scene.Frames();
  input.Press(KeyCode::KeypadEnter, true);
  scene.Frames();
  EXPECT_FALSE(field.IsFocused()) << "there are two such keys";
}

}  // namespace
}  // namespace engine
