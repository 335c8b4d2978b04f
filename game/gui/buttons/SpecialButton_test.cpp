// What buttons and toggles do when fingers press them, and when they are locked.
#include "game/gui/buttons/SpecialButton.h"

#include <glm/gtc/epsilon.hpp>

#include "engine/audio/Audio.h"
#include "engine/core/Device.h"
#include "engine/render/Material.h"
#include "engine/render/Pipeline.h"
#include "game/audio/AudioHelper.h"
#include "game/gui/Canvases.h"
#include "game/gui/TestGui.h"
#include "game/gui/UiLockController.h"
#include "game/gui/buttons/ButtonsController.h"
#include "game/gui/widgets/effects/GuiEffect.h"

namespace game {
namespace {

struct SpecialButtons : GuiTest {
  // The buttons' animation doesn't run at level 0, as AreStillOnTheWeakestDevices shows.
  SpecialButtons() { Rendering::SetQualityLevel(1); }

  template <class Widget> Widget& Make(const std::string& fields = "") {
    // A fresh path for each widget, so that loading can't hand back a template made earlier with
    // other fields.
    const std::string path = "Gui/TestWidget" + std::to_string(++m_made);
    TestScene::Put(path + ".ui", "Widget center 100x100 Image " + std::string(NameOf<Widget>()) + fields);
    SceneObject& made = SceneObject::Copy(*Resources::Load<SceneObject>(path), {.parent = canvas});
    // Lets the widget start, and with that register, before the test goes on.
    scene.Frames();
    return *made.Find<Widget>();
  }
  // Widgets are made in the center of the canvas, so a finger put here hits them.
  Vec2 Middle() const { return Vec2(Device::Current().screenWidth, Device::Current().screenHeight) / 2.0f; }

 private:
  int m_made = 0;
};

TEST_F(SpecialButtons, AreUsableOnceAllOwnersHaveLetGo) {
  const Tracked shop, battle;
  auto& toggle = Make<SpecialToggle>(" on=true");
  toggle.Lock(true, shop);
  toggle.Lock(true, shop);
  toggle.Lock(true, battle);
  EXPECT_FALSE(toggle.IsOn());
  // One release undoes both of the shop's locks, but the battle still holds its own.
  toggle.Lock(false, shop);
  EXPECT_FALSE(toggle.IsEnabled());
  toggle.Lock(false, battle);
  EXPECT_TRUE(toggle.IsEnabled());
  // Unlocking makes the toggle usable again without switching it back on.
  EXPECT_FALSE(toggle.IsOn());
}

TEST_F(SpecialButtons, GiveUnderTheFinger) {
  auto& button = Make<SpecialButton>(" animationPivot=0,0.5");
  SceneObject& object = button.Object();
  const auto scale = [&](float share) {
    return glm::all(glm::epsilonEqual(object.LocalScale(), Vec3(2, 2, 1) * share, 1e-4f));
  };
  // A scale other than 1 shows that the animation multiplies the button's own scale instead of
  // replacing it.
  object.SetLocalScale({2, 2, 1});
  Input::Current().Land(0, Middle());
  scene.Run(0.2);
  EXPECT_TRUE(scale(0.95f));
  // The button is 100 wide at scale 2, so 200 shrink to 190. To keep the left edge in place, the
  // middle has to move 5 to the left.
  EXPECT_NEAR(RectOf(object)->AnchoredPosition().x, -5, 1e-3);  // the left edge stays
  Input::Current().Lift(0);
  // The button swings past its size before it settles. That peak is brief, so the test looks for
  // it frame by frame.
  EXPECT_TRUE(scene.RunUntil([&] { return scale(1.05f); }, 0.2));
  EXPECT_TRUE(scene.RunUntil([&] { return scale(1); }, 0.2));

  // Each tap interrupts the animation of the one before. If a half-shrunk size were taken for the
  // button's own, the error would grow with every tap.
  for (int tap = 0; tap < 5; ++tap) {
    Input::Current().Land(0, Middle());
    scene.Run(0.05);
    Input::Current().Lift(0);
    scene.Run(0.05);
  }
  scene.Run(0.4);
  EXPECT_TRUE(scale(1)) << "however quickly one taps";
  EXPECT_NEAR(RectOf(object)->AnchoredPosition().x, 0, 1e-3);

  Input::Current().Land(0, Middle());
  scene.Run(0.2);
  // Disabled in the middle of a press, the button must be back at its size at once, before another
  // frame runs.
  button.Enable(false);
  EXPECT_TRUE(scale(1));
  EXPECT_NEAR(RectOf(object)->AnchoredPosition().x, 0, 1e-3);
  // Checks that no leftover of the animation moves it afterwards.
  scene.Run(0.2);
  EXPECT_TRUE(scale(1));
}

TEST_F(SpecialButtons, AreStillOnTheWeakestDevices) {
  // Overrides the fixture's level, and does so before the button is made.
  Rendering::SetQualityLevel(0);
  auto& button = Make<SpecialButton>();
  Input::Current().Land(0, Middle());
  scene.Run(0.2);
  EXPECT_EQ(button.Object().LocalScale(), Vec3(1));
}

TEST_F(SpecialButtons, TellALongPressFromAClick) {
  auto& button = Make<SpecialButton>(" handlesLongPress=true longPressTimeout=0.5");
  button.AddBeforeClickListner([this] { story += "before "; });
  button.clicked += [this] { story += "click "; };
  button.onLongPress += [this] { story += "long "; };
  // The finger stays down for 0.2 seconds plus the given time. With the timeout at 0.5, 0.1 makes
  // a click (0.3 in all) and 0.6 a long press (0.8). What happens meanwhile comes at 0.2, before
  // the timeout.
  const auto press = [&](
                         double seconds, const std::function<void()>& meanwhile = [] {}) {
    Input::Current().Land(0, Middle());
    scene.Run(0.2);
    meanwhile();
    scene.Run(seconds);
    Input::Current().Lift(0);
    scene.Run(0.2);
    return Story();
  };
  EXPECT_EQ(press(0.1), "before click ");
  EXPECT_EQ(press(0.6), "long ");
  EXPECT_EQ(press(0.1), "before click ") << "the next press is another one";
  // The finger slides off the button, which ends the long press and leaves no click either.
  EXPECT_EQ(press(0.6, [] { Input::Current().Move(0, {1, 1}); }), "");
  const Tracked owner;
  // Locking disables the button under the finger, so the timer must stop although the finger never
  // left.
  EXPECT_EQ(press(0.6, [&] { button.Lock(true, owner); }), "");
}

TEST_F(SpecialButtons, AreLockedWithTheWholeInterface) {
  const Tracked owner;
  // Registered before the lock, so it is reached through LockAllButtons; the later widgets are
  // locked as they register.
  auto& early = Make<SpecialToggle>();
  UiLockController::Init(ButtonsController::Instance(), Manager());
  UiLockController::Lock(owner, true);
  auto& late = Make<SpecialButton>();
  auto& lateToggle = Make<SpecialToggle>();
  auto& free = Make<SpecialButton>(" lockOnBatch=false");
  EXPECT_FALSE(early.IsEnabled() || late.IsEnabled() || lateToggle.IsEnabled());
  EXPECT_TRUE(GuiEffectState::Find(late.Object()));
  EXPECT_TRUE(free.IsEnabled());
  EXPECT_FALSE(GuiEffectState::Find(free.Object()));
  // While unregistered, the button misses the unlocking below. OnSpawn has to make up for it, or
  // the button would stay locked and grey.
  late.OnUnspawn();  // its dialog closes, is kept, and opens again later
  UiLockController::Lock(owner, false);
  late.OnSpawn();
  scene.Frames();
  EXPECT_TRUE(early.IsEnabled() && late.IsEnabled());
  EXPECT_FALSE(GuiEffectState::Find(late.Object()));
  // Drops the references that Init took to this test's manager and buttons.
  UiLockController::Uninit();
}

TEST_F(SpecialButtons, ClickAloud) {
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  auto& button = Make<SpecialButton>();
  // With the music off and silence confirmed, whatever is heard later comes from the tap.
  AudioHelper::changeMusicVolume(0);
  scene.Run(0.5);
  EXPECT_EQ(Audio::Loudness(), 0);
  Tap(Middle());
  scene.Frames();
  EXPECT_GT(Audio::Loudness(), 0);
  // Waits for the first click to fade, so that the next check hears the second one.
  scene.Run(1);
  // A button that can't be used still answers a tap with the sound.
  button.interactable = false;
  Tap(Middle());
  scene.Frames();
  EXPECT_GT(Audio::Loudness(), 0);
}

struct Guidance : SpecialButtons {
  Guidance() {
    // Sides of different length, so that a mix-up of width and height would show in the arrow's
    // position.
    TestScene::Put("Gui/TestArrow.ui", "Arrow bottomleft 40x20 Image");
    const Ref<SceneObject> top = SceneObject::Copy(*Resources::Load<SceneObject>("Gui/TopCanvas"));
    // The start rotation of 10 is there to be found again in the angle that
    // ArrowsTouchTheirButtons checks.
    buttons.SetArrowPrefab(*Resources::Load<SceneObject>("Gui/TestArrow"), 10);
    buttons.SetArrowContainer(*top->Find<TopCanvas>());
    buttons.SetSelectedButtonMaterial(Resources::Load<Material>("Materials/DesaturateGlobal"));
  }
  SpecialButton& Named(const std::string& name) { return Make<SpecialButton>(" tutorialName=" + name); }

  ButtonsController& buttons = ButtonsController::Instance();
};

TEST_F(Guidance, WishesWaitForTheirButtons) {
  SpecialButton &first = Named("buy"), &second = Named("buy");
  // Both buttons fit, and by default the one registered last is chosen.
  buttons.SetButtonEnabled("buy", false);
  EXPECT_TRUE(first.IsEnabled());
  EXPECT_FALSE(second.IsEnabled());
  // The setup was consumed by the second button, so a third one of the same name isn't touched.
  EXPECT_TRUE(Named("buy").IsEnabled());

  buttons.AddButtonListener("sell", [this] { story += "sold "; });
  // Not consumable and matched by part of the name, so it locks "sell" as well as "resell" when
  // they register.
  buttons.SetButtonEnabled("ell", false, {.consumable = false, .buttonMatching = TutorialButtonNameMatching::Contains});
  SpecialButton &sell = Named("sell"), &resell = Named("resell");
  EXPECT_FALSE(sell.IsEnabled() || resell.IsEnabled());
  sell.clicked.Raise();
  EXPECT_EQ(Story(), "sold ");
  buttons.ClearCurrentSetups();
  // Without the clearing, the setup for "ell" would have locked this button, too.
  EXPECT_TRUE(Named("sell").IsEnabled());

  buttons.Disable();
  // Finds no button, as Disable has emptied the list, and the new one below doesn't register to
  // collect the setup.
  buttons.SetButtonEnabled("buy", false);
  EXPECT_TRUE(Named("buy").IsEnabled());
}

TEST_F(Guidance, OfSeveralButtonsTheLastInTheAlphabet) {
  SpecialButton &z = Named("play"), &a = Named("play");
  // The button made first gets the later letter; the default priority would pick the other one, so
  // the two rules can't be confused.
  z.Object().name = "Z";
  a.Object().name = "A";
  buttons.SetButtonEnabled("play", false, {.buttonPriority = TutorialButtonOrderPriority::AlphabeticalLast});
  EXPECT_FALSE(z.IsEnabled());
  EXPECT_TRUE(a.IsEnabled());
}

TEST_F(Guidance, ArrowsTouchTheirButtons) {
  SpecialButton& button = Named("go");
  const auto middleOfLeftEdge = [](const SceneObject& arrow) {
    const std::array<Vec3, 4> corners = RectOf(arrow)->WorldCorners();
    // Takes corners 0 and 1 for the ends of the left edge, which touches the button when the arrow
    // stands to its right.
    return Vec2(corners[0] + corners[1]) / 2.0f;
  };
  // The button is 100 wide and centered, so its right edge lies 50 from the middle.
  const Vec2 target = Middle() + Vec2(50, 0);
  // The second round replaces the arrow of the first, so the search by name finds the new one.
  for (const bool inScene : {true, false}) {
    buttons.AddButtonArrow("go", ArrowTarget::Right, {.inScene = inScene, .scale = 2});
    scene.Frames();
    const Ref<SceneObject> arrow = Scenes::FindNamed("Arrow");
    // The start rotation of 10 and two turns of -45 give -80, which is 280 degrees.
    EXPECT_NEAR(ToEuler(arrow->LocalRotation()).z, 280, 0.01);
    // The position is worked out for an arrow that isn't turned, so the turn is taken off before
    // the edge is measured.
    arrow->SetLocalRotation(Quat(1, 0, 0, 0));
    EXPECT_NEAR(glm::distance(middleOfLeftEdge(*arrow), target), 0, 0.01) << inScene;
  }
  buttons.AddButtonMaterial("go");
  EXPECT_TRUE(GuiEffectState::Find(button.Object()));
  // Disabling alone must clear both the arrow and the highlight, without any call to the Remove
  // methods.
  button.Enable(false);
  scene.Frames();
  EXPECT_FALSE(Scenes::FindNamed("Arrow") || GuiEffectState::Find(button.Object()));
}

TEST(AdditionalParams, ComeFromTexts) {
  const AdditionalParams params = AdditionalParams::FromTexts({{"inScene", "true"},
                                                               {"buttonScale", "50"},
                                                               {"buttonConsumable", "False"},
                                                               {"buttonMatching", "Contains"},
                                                               {"buttonPriority", "?"}});
  EXPECT_TRUE(params.inScene && !params.consumable);
  // A button at 50 percent gives the inverse, 100 / 50.
  EXPECT_EQ(params.scale, 2);
  EXPECT_EQ(params.buttonMatching, TutorialButtonNameMatching::Contains);
  // The text "?" names no priority, so the default stays and nothing is thrown.
  EXPECT_EQ(params.buttonPriority, TutorialButtonOrderPriority::LastAdded);
  EXPECT_THROW(AdditionalParams::FromTexts({{"buttonScale", "0"}}), std::invalid_argument);
  EXPECT_THROW(AdditionalParams::FromTexts({{"inScene", "maybe"}}), std::invalid_argument);
}

}  // namespace
}  // namespace game
