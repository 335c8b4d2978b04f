#include "engine/core/Engine.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Layout.h"
#include "game/gui/TestGui.h"
#include "game/gui/widgets/scrolling/Carousel.h"
#include "game/gui/widgets/scrolling/CustomHorizontalScroller.h"
#include "game/gui/widgets/scrolling/SnapScrollManager.h"
#include "game/gui/widgets/scrolling/SnapableScrollView.h"

namespace game {
namespace {

struct Lists : GuiTest {
  // A list 300 wide and 400 high, with rows that are 100 high and named like their entries.
  template <class T> T& Show(const std::string& settings, int count, int first = 0) {
    const std::string type(NameOf<T>());
    list = Make("List center 300x400 Image " + type + " content=items _item=item _spacing=0 " + settings +
                "\n  items topleft 300x400\n    item topleft 100x100 Image\n");
    T& scroller = *list->Find<T>();
    scroller.Init(count, Name, first);
    scene.Frames(2);
    return scroller;
  }
  // The names of the items in view, from the upper left corner on, as one reads.
  std::string Seen() {
    std::map<std::pair<int, int>, std::string> items;
    const auto view = RectOf(*list)->WorldCorners();
    for (const SceneObject* item : list->FindChild("items")->Children()) {
      const Vec3 place = RectOf(*item)->WorldCorners()[1];
      const int right = int(std::lround(place.x - view[1].x)), below = int(std::lround(view[1].y - place.y));
      if (item->IsActive() && right >= 0 && right < 300 && below >= 0 && below < 400)
        items[{below, right}] = item->name;
    }
    std::string names;
    for (const auto& [place, name] : items) names += name + " ";
    return names;
  }
  // The upper edges of all items that are at least partly in view.
  std::map<std::string, float> Tops() {
    std::map<std::string, float> tops;
    const auto view = RectOf(*list)->WorldCorners();
    for (const SceneObject* item : list->FindChild("items")->Children()) {
      const auto corners = RectOf(*item)->WorldCorners();
      if (item->IsActive() && corners[1].y > view[0].y && corners[0].y < view[1].y) tops[item->name] = corners[1].y;
    }
    return tops;
  }
  void Drag(Vec2 way, int frames = 8) {
    Vec2 at = list->Position();
    Input::Current().Land(1, at);
    scene.Frames();
    for (int i = 0; i < frames; ++i) {
      Input::Current().Move(1, at += way / float(frames));
      scene.Frames();
    }
    scene.Run(0.1);  // a pause, so that the list doesn't glide on
    Input::Current().Lift(1);
    scene.Run(1);
  }
  static void Name(SceneObject& view, int index) { view.name = std::to_string(index); }

  Ref<SceneObject> list;
};

TEST_F(Lists, HaveViewsForWhatIsSeen) {
  auto& scroller = Show<CarouselVerticalScroller>("", 3);
  EXPECT_EQ(Seen(), "0 1 2 ");
  int shown = 0;
  scroller.Init(5000, [&](SceneObject& view, int index) {
    Name(view, index);
    ++shown;
  });
  scene.Frames(2);
  EXPECT_EQ(Seen(), "0 1 2 3 ");
  scroller.SetPosition({0, 0});
  scene.Frames(2);
  EXPECT_EQ(Seen(), "4996 4997 4998 4999 ");
  Input::Current().MoveMouse(Vec2(list->Position()));
  Input::Current().Scroll({0, 5});
  scene.Run(1);
  EXPECT_EQ(Seen(), "4993 4994 4995 4996 ");
  EXPECT_LT(shown, 30);
  scroller.SetCount(0);
  scene.Frames(2);
  EXPECT_EQ(Seen(), "");
}

TEST_F(Lists, BeginWhereOneIs) {
  auto& scroller = Show<CarouselHorizontalScroller>("", 20, 7);
  EXPECT_EQ(Seen(), "7 8 9 ");
  EXPECT_EQ(scroller.FirstSeen(), 7);
  scroller.SetCount(30);
  scene.Frames(2);
  EXPECT_EQ(Seen(), "7 8 9 ") << "more have come, and one stays";
  scroller.ScrollTo(29);
  scene.Frames(2);
  EXPECT_EQ(Seen(), "27 28 29 ");
}

TEST_F(Lists, HaveSeveralInARow) {
  auto& scroller = Show<CarouselVerticalScroller>("_perLine=3", 14);
  EXPECT_EQ(Seen(), "0 1 2 3 4 5 6 7 8 9 10 11 ");
  scroller.ScrollTo(13);
  scene.Frames(2);
  EXPECT_EQ(Seen(), "3 4 5 6 7 8 9 10 11 12 13 ");
  EXPECT_EQ(scroller.FirstSeen(), 3);
  scroller.SetCount(13);
  scene.Frames(2);
  EXPECT_EQ(Seen(), "3 4 5 6 7 8 9 10 11 12 ");
}

TEST_F(Lists, MayHaveNoEnd) {
  auto& scroller = Show<CarouselHorizontalScroller>("_looped=true", 5);
  EXPECT_EQ(Seen(), "0 1 2 ");
  Drag({200, 0});
  EXPECT_EQ(Seen(), "3 4 0 ");
  for (int i = 0; i < 7; ++i) Drag({-200, 0});
  EXPECT_EQ(Seen(), "2 3 4 ");
  scroller.ScrollTo(4);
  scene.Frames(2);
  EXPECT_EQ(Seen(), "4 0 1 ");
  scroller.SetCount(2);
  scene.Frames(2);
  EXPECT_EQ(Seen(), "0 1 ") << "nobody is seen twice";
}

TEST_F(Lists, OfMessagesShowTheNewestBelow) {
  Show<CarouselChatScroller>("", 0);
  ChatCarousel<std::string> chat(*list->Find<CarouselScroller>(),
                                 [](SceneObject& view, const std::string& text) { view.name = text; });
  chat.Init({"b", "a"});
  scene.Frames(2);
  EXPECT_EQ(Seen(), "a b ");
  for (const char* message : {"c", "d", "e", "f"}) chat.InsertNewMessage(message);
  scene.Frames(2);
  EXPECT_EQ(Seen(), "c d e f ") << "who reads the newest reads on";
  Drag({0, -100});
  EXPECT_EQ(Seen(), "b c d e ");
  chat.InsertNewMessage("g");
  scene.Frames(2);
  EXPECT_EQ(Seen(), "b c d e ") << "who reads older ones isn't disturbed";
}

TEST_F(Lists, DontLeapWhenHeightsDiffer) {
  for (const std::string type : {"CarouselVerticalScroller", "CarouselChatScroller"}) {
    list = Make("List center 300x400 Image " + type + " content=items _item=item _spacing=0\n" +
                "  items topleft 300x400\n    item top *xfit LayoutSize preferred=-1,100\n");
    CarouselScroller& scroller = *list->Find<CarouselScroller>();
    const auto show = [](SceneObject& view, int index) {
      Name(view, index);
      view.Find<LayoutSize>()->preferred.y = index % 3 == 0 ? 250 : 60;
    };
    const auto expectMove = [&](float by, auto&& act) {
      const auto before = Tops();
      act();
      int count = 0;
      for (const auto& [name, top] : Tops()) {
        if (!before.contains(name)) continue;
        EXPECT_NEAR(top - before.at(name), by, 1) << type << " " << name;
        ++count;
      }
      EXPECT_GT(count, 0);
    };
    scroller.Init(300, show);
    std::string story;
    scroller.ScrollTo(150, [&] { story = Seen(); });
    scene.Frames(4);
    EXPECT_EQ(story, scroller.isReversed ? "152 151 150 " : "150 151 152 153 ");
    Vec2 at(list->Position());
    Input::Current().Land(1, at);
    for (int i = 0; i < 200; ++i) {
      scene.Frames();
      const float by = i < 100 ? 19 : -23;
      expectMove(by, [&] {
        Input::Current().Move(1, at += Vec2(0, by));
        scene.Frames();
      });
    }
    Input::Current().Lift(1);
    list->Destroy();
  }
}

TEST_F(Lists, AreMovedAsTheirFilesSay) {
  struct Case {
    const char* settings;
    float held;  // how far the first entry hangs down after a pull by 200, before the finger lifts
    float left;  // how far it still hangs down a second after the finger has lifted
  };
  constexpr Case cases[] = {{"", 86, 0},
                            {"Elasticity=100", 86, 86},
                            {"Movement=Clamped", 0, 0},
                            {"Movement=Unrestricted", 200, 200},
                            {"Locked=true", 0, 0}};
  for (const Case& each : cases) {
    Show<CarouselVerticalScroller>(each.settings, 50);
    const float top = Tops().at("0");
    const Vec2 at(list->Position());
    Input::Current().Land(1, at);
    scene.Frames();
    Input::Current().Move(1, at - Vec2(0, 200));
    scene.Run(0.2);
    EXPECT_NEAR(top - Tops().at("0"), each.held, 1) << each.settings;
    Input::Current().Lift(1);
    scene.Run(1);
    EXPECT_NEAR(top - Tops().at("0"), each.left, 2) << each.settings;
    list->Destroy();
  }
  for (const auto& [settings, seen] :
       {std::pair("", "1 2 3 4 "), {"ScrollSensitivity=5", "3 4 5 6 "}, {"Locked=true", "0 1 2 3 "}}) {
    Show<CarouselVerticalScroller>(settings, 50);
    Input::Current().MoveMouse(Vec2(list->Position()));
    Input::Current().Scroll({0, -1});
    scene.Run(1);
    EXPECT_EQ(Seen(), seen) << settings;
    list->Destroy();
  }
}

TEST_F(Lists, RememberAPlace) {
  auto& scroller = Show<CarouselVerticalScroller>("", 50, 20);
  scroller.SavePosition();
  Drag({0, 500});
  scroller.RestorePosition();
  scene.Frames(2);
  EXPECT_EQ(Seen(), "20 21 22 23 ");
  scroller.SavePosition(/*resetSavedPositionOnDrag=*/true);
  Drag({0, 500});
  scroller.RestorePosition();
  scene.Frames(2);
  EXPECT_EQ(Seen(), "25 26 27 28 ");
}

TEST_F(Lists, FetchMoreAtTheirEnd) {
  auto& scroller = Show<CarouselHorizontalScroller>("isReversed=true", 0);
  Carousel<std::string> names(scroller, [](SceneObject& view, const std::string& name) { view.name = name; });
  std::vector<std::string> all{"a", "b", "c", "d", "e"};
  scroller.swapEnd += [&] {
    if (all.size() > 7) return;
    all.push_back(std::string(1, char('a' + all.size())));  // only one more, so that the list's end stays in view
    names.Replace(all);
  };
  int swaps = 0;
  scroller.swapUpdate += [&] { ++swaps; };
  names.Init(all);
  scene.Frames(3);
  EXPECT_EQ(Seen(), "c b a ");
  EXPECT_EQ(swaps, 1);
  Drag({1000, 0});
  ASSERT_EQ(Seen(), "h g f ");
  names.ReplaceData(6, "G");
  scene.Frames(2);
  EXPECT_EQ(Seen(), "h G f ");
}

TEST_F(Lists, TurnWholePages) {
  auto& scroller = Show<CarouselHorizontalScroller>("_wholePages=true SnapScrollManager", 8);
  SnapScrollManager& pages = *list->Find<SnapScrollManager>();
  pages.Init(2);
  const auto seenAfter = [&](Vec2 swipe) {
    Drag(swipe);
    return Seen();
  };
  EXPECT_EQ(seenAfter({60, 0}), "0 1 2 ");
  EXPECT_EQ(seenAfter({-60, 0}), "3 4 5 ") << "with the finger, and all the way";
  EXPECT_EQ(seenAfter({-250, 0}), "6 7 ");
  EXPECT_EQ(seenAfter({-60, 0}), "6 7 ");
  Input::Current().MoveMouse(Vec2(list->Position()));
  for (const float place : {1.0f, 0.5f, 0.5f, 0.0f}) {
    Input::Current().Scroll({0, 0.5f});  // half a notch, as touchpads send it
    scene.Run(1);
    EXPECT_NEAR(scroller.Position().x, place, 1e-3f) << "it never rests between two pages";
  }
  EXPECT_EQ(Seen(), "0 1 2 ");
  EXPECT_EQ(scroller.FirstSeen(), 0);
}

TEST_F(Lists, AWheelRunsOnAfterAFlick) {
  SceneObject& wheel =
      Make(R"(Wheel center 400x330 Image SnapableScrollView m_Content=cells m_Mask=window m_CellSize=110
+ m_AlphaThresholdCurve=[[0 0] [1 1]] m_ClickZone=zone
  zone center 400x600
  window center 400x330
    cells center 400x990 Column
      cell 400x110 times=9 CanvasGroup SnapableScrollViewElement
)");
  SnapableScrollView& scroller = *wheel.Find<SnapableScrollView>();
  scroller.UpdateActiveElementCount(3);
  int passed = 0, presses = 0;
  scroller.Selected += [&] { ++passed; };
  scroller.Clicked += [&] { ++presses; };
  scene.Run(1);
  const auto flick = [&](int framesAtRest) {
    passed = 0;
    Vec2 at(wheel.Position());
    Input::Current().Land(1, at);
    for (int i = 0; i < 6; ++i) {
      scene.Frames();
      Input::Current().Move(1, at += Vec2(0, 30));
    }
    scene.Frames(framesAtRest);
    Input::Current().Lift(1);
    scene.Run(5);
    return passed;
  };
  EXPECT_EQ(flick(0), 2);
  EXPECT_EQ(flick(2), 2) << "screens tell a little later that the finger has left";
  for (const auto& [count, turns] : {std::pair(1, false), {2, true}}) {
    scroller.UpdateActiveElementCount(count);
    EXPECT_EQ(flick(0) > 0, turns) << count;
  }
  EXPECT_EQ(presses, 1) << "where there is nothing to turn, the finger has only pressed";
}

TEST_F(Lists, ASwipeLeadsToTheOtherEnd) {
  list = Make(R"(List center 300x400 Image ScrollView horizontal=false content=rows
+ ScrollSwipeControl scrollToObserve=. dragThreshold=8 swipeSpeed=10
  rows top *x800
)");
  scene.Frames(2);
  for (const auto& [swipe, place] : {std::pair(150.0f, 0.0f), {-150.0f, 1.0f}}) {
    Drag({0, swipe});
    EXPECT_EQ(list->Find<ScrollView>()->Position().y, place);
  }
  Drag({200, 150});
  EXPECT_EQ(list->Find<ScrollView>()->Position().y, 1) << "it was meant for something else";
}

TEST_F(Lists, HaveABarThatShowsWhereOneIsAndLeadsElsewhere) {
  SceneObject& panel = Make(R"(Panel center 400x400
  list left 300x400 Image ScrollView horizontal=false content=rows
    rows top *x1600
  bar right 56x400 Image Scrollbar _scroll=list _handle=handle
    handle fill Image touchable=false
)");
  const SceneObject& bar = *panel.FindChild("bar");
  const auto middle = [&] {  // the handle's middle, from the bar's lower end
    scene.Frames(2);
    const auto handle = RectOf(*bar.FindChild("handle"))->WorldCorners();
    return (handle[0].y + handle[1].y) / 2 - RectOf(bar)->WorldCorners()[0].y;
  };
  for (const auto& [place, seen] : {std::pair(1.0f, 350.0f), {0.5f, 200.0f}, {0.0f, 50.0f}}) {
    panel.FindChild("list")->Find<ScrollView>()->SetPosition({0, place});
    EXPECT_NEAR(middle(), seen, 1);
  }
  for (const float height : {100.0f, 300.0f}) {
    Tap(Vec2(bar.Position()) + Vec2(-20, height - 200));
    EXPECT_NEAR(middle(), height, 1) << "it comes under the finger";
  }
}

TEST_F(Lists, KeysLeadToWhatIsOutOfSight) {
  list = Make(R"(List center 300x400 Image Mask ScrollView horizontal=false content=rows
  rows top 300x800 Column
    row 300x100 times=8 Image Button
)");
  scene.Frames(2);
  for (SceneObject* row : list->FindChild("rows")->Children()) {
    Input::Current().Press(KeyCode::Tab, true);
    scene.Frames(2);
    Input::Current().Press(KeyCode::Tab, false);
    scene.Frames(2);
    EXPECT_TRUE(row->FindChild("KeyMark") && engine::CanTap(*row)) << row->SiblingIndex();
  }
}

// The magnet has to stop the ring also when frames take long.
TEST_F(Lists, TheRingStopsAtItsMagnet) {
  auto& ring = scene.Add<CustomHorizontalScroller>("Ring");
  for (const double framesASecond : {144, 60, 20, 8, 3}) {
    ring.SetPosition(0.9f);
    ring.SetMagnetPosition(0.2f);
    for (double time = 0; time < 3; time += 1 / framesASecond) {
      Engine::Current().Step(1 / framesASecond);
      EXPECT_GT(std::abs(ring.NormalizedValue - 0.55f), 0.1f) << "it goes the short way, past its end";
    }
    EXPECT_NEAR(ring.NormalizedValue, 0.2f, 0.01f) << framesASecond;
    int clicks = 0;
    ring.Click += [&clicks] { ++clicks; };
    PointerEvent finger;
    ring.OnPointerDown(finger);
    Engine::Current().Step(1 / framesASecond);
    ring.OnPointerUp(finger);
    EXPECT_EQ(clicks, 1) << framesASecond;
    ring.Click.Clear();
  }
}

}  // namespace
}  // namespace game
