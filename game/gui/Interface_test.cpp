// Small parts of the interface: the usual case and the edge cases of each.
#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/TestGui.h"
#include "game/gui/UiLockController.h"
#include "game/gui/buttons/ButtonsController.h"
#include "game/gui/dialogs/ScreenMessage.h"
#include "game/gui/widgets/Annotations.h"
#include "game/gui/widgets/Icons.h"
#include "game/gui/widgets/PageModel.h"
#include "game/gui/widgets/Pool.h"
#include "game/gui/widgets/UIObjectView.h"
#include "game/gui/widgets/effects/Animations.h"
#include "game/gui/widgets/effects/GroupEffects.h"
#include "game/gui/widgets/effects/GuiEffect.h"

namespace game {
namespace {

using Interface = GuiTest;

TEST_F(Interface, PagesRememberTheWayBack) {
  Make(R"(Root PageModel pages=[Lobby Settings Death]
  Lobby Canvas PageView typePage=Lobby isOpenOnStart=true
  Settings Canvas PageView typePage=Settings pages=[Sound]
    Sound Canvas PageView typePage=Armory
  Death Canvas PageView typePage=DeathScreen changePriority=High
)");
  std::string pages;
  Broadcaster::On<UIPageStateChanged>() += [&pages](const UIPageStateChanged& change) {
    pages += (change.isShown ? "+" : "-") + change.page.Object().name + " ";
  };
  scene.Frames(4);
  EXPECT_EQ(std::exchange(pages, {}), "+Lobby -Settings -Sound -Death -Sound ");
  const Ref<PageModel> root = PageModel::CurrnetRootPage();
  root->OpenPage(PageType::Settings);
  root->OpenPage(PageType::Settings);
  root->OpenPage(PageType::DeathScreen);
  root->OpenPage(PageType::Lobby);  // waits behind the death screen, which has a higher priority
  EXPECT_EQ(std::exchange(pages, {}), "-Lobby +Settings -Settings -Sound +Death ");
  for (int i = 0; i < 3; ++i) root->PreviousPage();
  EXPECT_EQ(pages, "-Death +Lobby -Lobby +Lobby ");
}

TEST_F(Interface, TheStrongestEffectIsSeen) {
  SceneObject& top = Make("Top Image color=#2F6FE4\n  text Text \"a\"\n  skipped SkipDesaturate\n    deep Image\n");
  const Ref<Graphic> image = top.Find<Graphic>(), text = top.FindChild("text")->Find<Graphic>();
  const Ref<Material> own = Resources::Load<Material>("Materials/DesaturateGlobal");
  const Color blue = image->color;
  image->material = own;
  const Tracked a, b;
  GuiEffect::GrayEffect(top, a);
  EXPECT_EQ(image->color.r, 0.5f);
  GuiEffect::Desaturate(top, b);
  GuiEffect::Desaturate(top, b);
  EXPECT_NE(image->material, own);
  EXPECT_EQ(text->color.r, 0.25f);
  EXPECT_FALSE(top.FindChild("skipped/deep")->Find<Graphic>()->material);
  GuiEffect::Reset(top, b);
  EXPECT_EQ(image->material, own);
  EXPECT_EQ(image->color.r, 0.5f);
  GuiEffect::Reset(top, a);
  scene.Frames();
  EXPECT_EQ(image->material, own);
  EXPECT_EQ(image->color, blue) << "as before";
  EXPECT_EQ(text->color.r, 1);
  EXPECT_FALSE(top.FindInChildren<GuiEffectState>(Which::All));
}

TEST_F(Interface, ACardThatIsOpenedHasItsColours) {
  const SceneObject& card =
      Make("Card Image UIGroupColor enabled=false targetGraphics=[.] overlayColor=#808080 desaturation=true\n");
  const auto look = [&] {
    const Ref<Material> material = card.Find<Image>()->RenderedMaterial();
    return std::pair(material->Get<Color>("_Color"), material->Get<float>("_Desaturation"));
  };
  card.Find<UIGroupColor>()->Enable(true);
  EXPECT_LT(look().first.r, 0.6f);
  EXPECT_EQ(look().second, 1);
  card.Find<UIGroupColor>()->Enable(false);
  EXPECT_EQ(look(), std::pair(Color{}, 0.0f));
}

TEST_F(Interface, IconsAreThereAlsoWhereNoLobbyHasBeen) {
  IconLoader::Dispose();
  EXPECT_TRUE(IconLoader::GetIcon("coin"));
}

TEST_F(Interface, AWheelTurnsAsLongAsOneWaits) {
  const SceneObject& wheel = Make("Wheel RotateableView rotationSpeed=-90\n");
  scene.Run(0.5);
  EXPECT_NEAR(DeltaAngle(0, ToEuler(wheel.Rotation()).z), -45, 5);
}

TEST_F(Interface, PooledObjectsGoHome) {
  const SceneObject& prefab = Make("Row fill 1,2,3,4 Image\n");
  SceneObject& list = Make("List 200x200\n");
  SceneObject& row = PoolManager::GetPool(prefab).SpawnInParent(list, true);
  EXPECT_EQ(RectOf(row)->Size(), Vec2(196, 194));
  PoolManager::Unspawn(row);
  EXPECT_FALSE(row.IsActive());
  EXPECT_TRUE(list.Children().empty());
  scene.Errors();
  row.Find<PoolComponent>()->Unspawn();
  EXPECT_EQ(scene.Errors(), "Error: Trying to unspawn object from another pool\n");
  EXPECT_EQ(&PoolManager::Spawn(prefab), &row);
}

TEST_F(Interface, AListFadesWhereItGoesOn) {
  SceneObject& list =
      Make(R"(List center 300x400 ScrollView content=rows horizontal=false ScrollGradients scrollToObserve=.
  rows top *x400
  @upperGradient top CanvasGroup
  @bottomnGradient bottom CanvasGroup
)");
  const Ref<ScrollView> scroll = list.Find<ScrollView>();
  const auto faded = [&](float position) {
    scroll->SetPosition({0, position});
    scene.Run(2);
    std::string edges;
    for (const Ref<CanvasGroup>& edge : list.FindAllInChildren<CanvasGroup>())
      edges += std::to_string(int(edge->Alpha() + 0.5f)) + " ";
    return edges;
  };
  EXPECT_EQ(faded(1), "0 0 ") << "all of it is seen";
  scroll->content->SetSize({300, 1400});
  EXPECT_EQ(faded(1), "0 1 ");
  EXPECT_EQ(faded(0.5f), "1 1 ");
  EXPECT_EQ(faded(0), "1 0 ");
}

TEST_F(Interface, TheLockIsHeldByAll) {
  const Tracked a, b;
  ButtonsController buttons;
  std::string seen;
  const auto look = [&] {
    const auto grey = Shaders::Globals().Get<float>("_DesaturateGlobal").value_or(-1);
    seen += std::to_string(int(grey * 100)) + (Scenes::Find<ConnectionElement>() ? " busy, " : " free, ");
  };
  UiLockController::Lock(a, true);
  UiLockController::Lock(a, true);
  look();
  UiLockController::Init(buttons, Manager());
  UiLockController::Lock(b, true);
  scene.Run(1);
  look();
  UiLockController::Lock(a, false);
  scene.Run(2);
  look();
  UiLockController::Lock(b, false);
  look();
  {
    const Tracked shortLived;
    UiLockController::Lock(shortLived, true);
  }
  scene.Frames();
  look();
  UiLockController::Lock(a, true);
  UiLockController::Uninit();
  EXPECT_FALSE(UiLockController::Locked()) << "or nothing could be pressed after a new start";
  EXPECT_EQ(seen, "-100 free, 50 busy, 100 busy, 100 free, 0 free, ");
}

TEST_F(Interface, ThingsOfTheSceneStandAtTheirPlaceOfTheScreen) {
  auto& camera = scene.Add<Camera>();
  camera.Object().tag = "MainCamera";
  camera.Object().SetRotation(FromEuler({20, 130, 0}));
  constexpr std::pair<const char*, Vec2> places[] = {{"Center", {0.5f, 0.5f}},
                                                     {"TopLeft", {0, 1}},
                                                     {"TopRight", {1, 1}},
                                                     {"Left", {0, 0.5f}},
                                                     {"Custom", {0.25f, 0.7f}}};
  for (const auto& [anchor, place] : places) {
    const std::string path = "Gui/Test" + std::string(anchor);
    TestScene::Put(path + ".prefab",
                   R"({ "components": { "ObjectToScreen": {
      "anchor": ")" + std::string(anchor) +
                       R"(", "horizontal": 0.25, "vertical": 0.7, "zFar": 5, "startOnly": false } } })");
    const SceneObject& thing = SceneObject::Copy(*Resources::Load<SceneObject>(path));
    scene.Frames();
    EXPECT_LT(glm::distance(camera.ToViewport(thing.Position()), Vec3(place, 5)), 1e-3f) << anchor;
  }
}

TEST_F(Interface, WordsOnATurnedPlateStayReadable) {
  SceneObject& plate =
      Make("Plate 200x100 Image GraphicsFlipper m_FlipMethod=Scale m_PersistentContent=words\n  words fill\n");
  const UiRect& words = *RectOf(*plate.FindChild("words"));
  plate.Find<GraphicsFlipper>()->SetHorizontal(true);
  EXPECT_GT(RectOf(plate)->WorldCorners()[0].x, RectOf(plate)->WorldCorners()[2].x);
  EXPECT_LT(words.WorldCorners()[0].x, words.WorldCorners()[2].x);
}

TEST_F(Interface, LoadingTellsWhatIsLoaded) {
  Locale::Load("en", "en");
  Locale::AddStrings(R"({"loading_text": "Loading"})");
  SceneObject& row = Make("Row LoadText _text=words _dotsText=dots\n  words Text\n  dots Text\n");
  const Ref<Text> words = row.FindChild("words")->Find<Text>();
  scene.Run(0.5);
  EXPECT_EQ(words->text, "Loading");
  row.Find<LoadText>()->SetAdditionalLoadingText("The mines");
  scene.Run(0.5);
  EXPECT_EQ(words->text, "The mines");
}

TEST_F(Interface, AnIconLeavesAndTheNextComesFromTheOtherSide) {
  const SceneObject& place = Make("Place 72x72 IconVerticalAnimator\n  icon 72x72 CanvasGroup\n");
  const SceneObject& icon = *place.FindChild("icon");
  const float home = RectOf(icon)->AnchoredPosition().y;
  place.Find<IconVerticalAnimator>()->AnimateUp();
  std::string way;
  for (int frame = 0; frame < 60; ++frame) {
    scene.Frames();
    const float above = RectOf(icon)->AnchoredPosition().y - home;
    const char side = above > 1 ? '^' : above < -1 ? 'v' : '-';
    if (!way.ends_with(side)) way += side;
  }
  EXPECT_EQ(way, "^v-");
  EXPECT_EQ(icon.Find<CanvasGroup>()->Alpha(), 1);
}

TEST_F(Interface, AFigureFollowsTheFinger) {
  auto& camera = scene.Add<Camera>();
  camera.fieldOfView = 25;
  SceneObject& figure = SceneObject::Create("Figure");
  figure.SetPosition({0, 0, 5});
  const SceneObject& view = Make("View center 600x600 Image UIObjectView\n");
  view.Find<UIObjectView>()->Init(camera, figure);
  scene.Frames();
  const Vec3 touched = figure.ToLocal({0, 0, 4.5f});
  const Vec2 middle(view.Position()), before(camera.ToScreen(figure.ToWorld(touched)));
  Input::Current().Land(1, middle);
  for (int step = 1; step < 5; ++step) {
    scene.Frames();
    Input::Current().Move(1, middle + Vec2(10 * step, 0));
  }
  scene.Run(0.5);
  Input::Current().Lift(1);
  scene.Frames(2);
  EXPECT_GT(camera.ToScreen(figure.ToWorld(touched)).x, before.x);
  const Vec3 left = figure.Forward();
  scene.Run(1);
  EXPECT_LT(Angle(figure.Forward(), left), 0.1f) << "and stays as one leaves it";
  Input::Current().MoveMouse(middle);
  Input::Current().Scroll({0, 2});
  scene.Run(1);
  const float near = camera.fieldOfView;
  EXPECT_LT(near, 24) << "the wheel brings it nearer";
  EXPECT_GT(camera.Object().Position().y, 0.01f) << "its face, not its belly";
  const float height = camera.ToScreen(figure.ToWorld(touched)).y;
  Input::Current().Land(1, middle);
  for (int step = 1; step < 5; ++step) {
    scene.Frames();
    Input::Current().Move(1, middle + Vec2(0, 10 * step));
  }
  scene.Run(0.5);
  Input::Current().Lift(1);
  scene.Frames(2);
  EXPECT_GT(camera.ToScreen(figure.ToWorld(touched)).y, height) << "and up, too";
  for (const int side : {-1, 1}) Input::Current().Land(side, middle + Vec2(50 * side, 0));
  for (int step = 1; step < 5; ++step) {
    scene.Frames();
    for (const int side : {-1, 1}) Input::Current().Move(side, middle + Vec2((50 + 10 * step) * side, 0));
  }
  scene.Run(0.5);
  EXPECT_LT(camera.fieldOfView, near) << "and so do two fingers that part";
  view.Find<UIObjectView>()->Enable(false);
  EXPECT_EQ(camera.fieldOfView, 25) << "others find it as it was";
  EXPECT_NEAR(figure.Forward().z, 1, 1e-4f);
}

TEST_F(Interface, AButtonIsTouchedWhereItsPictureIs) {
  const SceneObject& pad =
      Make("Pad center 116x116 Image \"pad\" CustomShapedImage _graphics=. _alphaThreshold=0.1 Button\n");
  int clicks = 0;
  pad.Find<engine::Button>()->clicked += [&clicks] { ++clicks; };
  scene.Frames();
  for (const Vec2 aside : {Vec2(-56, -56), Vec2(56, 56), Vec2(0)}) Tap(Vec2(pad.Position()) + aside);
  EXPECT_EQ(clicks, 1) << "its corners are empty";
}

TEST_F(Interface, ScreensKeepClearOfTheNotch) {
  Device& device = Device::Current();
  device.safeArea = {{96, 27}, {device.screenWidth - 96, device.screenHeight - 27}};
  const UiRect& wide = *RectOf(Make("Wide fill SafeAreaFitter fitVerticaly=false\n"));
  const UiRect& whole = *RectOf(Make("Whole fill SafeAreaFitter\n"));
  scene.Frames();
  EXPECT_EQ(wide.Size(), Vec2(1824, 1080));
  EXPECT_EQ(whole.Size(), Vec2(1824, 1053));
}

TEST_F(Interface, PanelsFadeAndNumbersCount) {
  SceneObject& panel = Make("Panel CanvasGroup UICanvasGroupBase m_HideAlpha=0.3 SmoothNumberView\n  t Text\n");
  const Ref<UICanvasGroupBase> group = panel.Find<UICanvasGroupBase>();
  group->SetVisible(false, {.affectRaycasts = true});
  EXPECT_FALSE(group->Visible() || group->Group()->blocksTouches);
  double done = 0;
  group->SetVisible(false, {.hideCompletely = true});
  const double start = Clock::Now();
  group->CrossFadeAlpha(1, 4, 0, [&] { done = Clock::Now() - start; });
  scene.Run(1);
  EXPECT_NEAR(done, 0.25, 0.04);
  group->CrossFadeAlpha(0, 4);
  scene.Run(0.1);
  group->CrossFadeAlpha(1, 4);
  scene.Run(1);
  EXPECT_EQ(group->Group()->Alpha(), 1) << "the last word counts";

  const Ref<SmoothNumberView> number = panel.Find<SmoothNumberView>();
  int arrivals = 0;
  number->SetNumber(50, [&] { ++arrivals; });
  Clock::SetScale(0);
  scene.Run(0.25);
  EXPECT_EQ(panel.FindInChildren<Text>()->text, "25");
  scene.Run(0.3);
  EXPECT_TRUE(number->Completed());
  EXPECT_EQ(arrivals, 1);
  number->SetNumber(60);
  EXPECT_EQ(panel.FindInChildren<Text>()->text, "50") << "a purse counts from what was in it";
  scene.Run(0.3);

  bool isWhole = false;
  number->SetNumber(1, [&, own = std::make_shared<int>()] {
    const std::weak_ptr<int> seen = own;
    number->SetNumber(2, [&] { ++arrivals; });
    isWhole = !seen.expired();
  });
  scene.Run(0.3);
  EXPECT_TRUE(isWhole) << "who begins the next count is still there afterwards";
}

TEST_F(Interface, MarksStandOnTheSideOfWhatTheyMark) {
  auto& camera = scene.Add<Camera>();
  SceneObject& target = SceneObject::Create("Target");
  for (const bool isAlwaysSeen : {true, false}) {
    const std::string settings = isAlwaysSeen ? "true" : "false";
    SceneObject& mark = Make("Mark 40x40 CanvasGroup GenericAnnotation m_Group=. m_ClampInScreen=" + settings + "\n");
    mark.Find<GenericAnnotation>()->SetCameraAndTarget(target, camera);
    for (const Vec3 place : {Vec3(-4, 0, 10), Vec3(4, 0, 10), Vec3(-4, 0, -10), Vec3(4, 0, -10)}) {
      target.SetPosition(place);
      scene.Frames();
      const bool isSeen = mark.Find<CanvasGroup>()->Alpha() > 0;
      EXPECT_EQ(isSeen, isAlwaysSeen || place.z > 0);
      if (isSeen) EXPECT_EQ(mark.Position().x > camera.Size().x / 2, place.x > 0) << place.x << " " << place.z;
    }
  }
}

TEST_F(Interface, APanelFadesOverItsLength) {
  SceneObject& panel = Make("Panel GlobalFadeUI\n  picture Image\n");
  scene.Frames(2);
  EXPECT_TRUE(panel.FindChild("picture")->Find<Image>()->RenderedMaterial()->HasKeyword("_GRADIENT_FADE"));
}

TEST_F(Interface, OneImageGlitchesAlone) {
  SceneObject& panel = Make("Panel\n  torn Image GlitchAnimator GlitchAmount=0.7\n  whole Image\n");
  scene.Frames(2);
  const auto glitch = [&](const char* name) {
    return panel.FindChild(name)->Find<Image>()->RenderedMaterial()->Get<float>("_GlitchValue");
  };
  EXPECT_EQ(glitch("torn"), 0.7f);
  EXPECT_NE(glitch("whole"), 0.7f);
}

}  // namespace
}  // namespace game
