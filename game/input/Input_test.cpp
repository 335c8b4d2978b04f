#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "engine/core/Device.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/ControllersManager.h"
#include "game/input/CustomEventSystem.h"
#include "game/input/ExtendedEvents.h"
#include "game/input/InputChecker.h"
#include "game/input/Joystick.h"
#include "game/input/KeyFingers.h"

namespace game {
namespace {

// A stick in the lower left quarter of a screen that is 2560 wide; its radius is 100.
struct Stick : testing::Test {
  Stick() {
    ControllersManager::Init();
    Device::Current().screenWidth = 2560;
    Device::Current().screenHeight = 1440;
    TestScene::Put("SettingsPresets/Default.asset", R"({ "SettingsConfigPreset": { "Id": "1" } })");
    TestScene::Put("Stick.asset", R"({ "JoystickContainer": { "mode": "Default", "useSettings": false,
                                                              "instantTransition": true } })");
    TestScene::Put("Screen.ui", R"(Screen fill Canvas
  stick bottomleft 0,0 1280x720 Image color=#00000000 Joystick m_GenericData=Stick m_Background=back m_Knob=knob m_UseSettings=false m_AutoVisibility=true
    @m_TargetGroup fill CanvasGroup UICanvasGroupBase
      back center 200x200 Image touchable=false
        knob center 50x50 Image touchable=false
)");
    screen = SceneObject::Copy(*Resources::Load<SceneObject>("Screen"));
    stick = screen->FindInChildren<Joystick>();
    preset = Resources::Load<JoystickContainer>("Stick");
    scene.Frames(2);
  }
  bool IsSeen() const { return stick->Object().FindInChildren<CanvasGroup>()->Alpha() > 0; }
  // Puts a finger down and leaves it there.
  void Land(Vec2 at) {
    Feed([&](Input& input) { input.Land(1, finger = at); });
  }
  void Move(Vec2 by) {
    Feed([&](Input& input) { input.Move(1, finger += by); });
  }
  void Lift() {
    Feed([](Input& input) { input.Lift(1); });
  }
  void Feed(const std::function<void(Input&)>& feed) {
    feed(Input::Current());
    scene.Frames();
  }

  TestScene scene;
  Ref<SceneObject> screen;
  Ref<Joystick> stick;
  Ref<JoystickContainer> preset;
  Vec2 finger{0};
};

TEST_F(Stick, PushesOnceTheFingerHasLeftItsStart) {
  const SceneObject& back = *stick->Object().FindChild("m_TargetGroup/back");
  const Vec2 home(back.Position());
  Land({400, 300});
  EXPECT_EQ(Vec2(back.Position()), Vec2(400, 300)) << "it comes to the finger";
  EXPECT_TRUE(IsSeen());
  Move({20, 28});
  EXPECT_EQ(stick->CurrentInputNormalized(), Vec2(0)) << "10 and 14 of 15 units";
  Move({0, 4});
  EXPECT_NEAR(stick->CurrentInputNormalized().y, 16 * 0.75f / 100, 1e-4);
  Move({4000, 0});
  EXPECT_EQ(stick->CurrentInputNormalized().y, 0) << "near the axis: exactly along it";
  EXPECT_NEAR(stick->CurrentInputNormalized().x, 1, 1e-3);
  EXPECT_EQ(Joystick::GetAxis("Horizontal"), stick->CurrentInputNormalized().x);
  EXPECT_TRUE(stick->ContainsPointer());
  Lift();
  EXPECT_FALSE(IsSeen());
  EXPECT_EQ(stick->CurrentInputNormalized(), Vec2(0));
  for (const char* axis : {"Horizontal", "Mouse X"}) EXPECT_EQ(Joystick::GetAxis(axis), 0);
  EXPECT_FALSE(stick->ContainsPointer());
  EXPECT_EQ(Vec2(back.Position()), home);

  Land({400, 300});
  Move({0, 200});
  EXPECT_NEAR(stick->CurrentInputNormalized().y, 0.75f, 1e-3) << "also by a flick within one frame";
  screen->SetActive(false);
  EXPECT_EQ(Joystick::GetAxis("Vertical"), 0) << "nobody walks on behind another screen";
}

TEST_F(Stick, AnswersToKeys) {
  scene.Add<KeyFingers>();
  Input& input = Input::Current();
  const auto push = [&](char key, bool down) {
    input.Press(KeyCode{key}, down);
    scene.Frames(10);
    return stick->CurrentInputNormalized();
  };
  EXPECT_NEAR(push('w', true).y, 1, 0.02);
  EXPECT_FALSE(IsSeen()) << "there is no thumb";
  EXPECT_NEAR(push('d', true).x, 0.707, 0.02);
  EXPECT_NEAR(push('w', false).x, 1, 0.02);
  EXPECT_EQ(push('d', false), Vec2(0));

  TestScene::Put("Dialog.ui", "Dialog fill Canvas overrideSorting=true sortingOrder=5\n  back fill Image Button\n");
  const Ref<SceneObject> dialog = SceneObject::Copy(*Resources::Load<SceneObject>("Dialog"), {.parent = screen});
  bool isPressed = false;
  dialog->FindInChildren<Button>()->clicked += [&] { isPressed = true; };
  scene.Frames(2);
  push('w', true);
  push('w', false);
  EXPECT_FALSE(isPressed) << "by keys that walk";
  dialog->Destroy();
  SceneObject& field = SceneObject::Create("Field", screen);
  field.Add<InputField>();
  Select(field);
  EXPECT_EQ(push('w', true), Vec2(0)) << "that are letters now";
  push('w', false);
  Select(nullptr);
  scene.Frames(2);
  push('s', true);
  screen->Destroy();
  scene.Frames(4);
  EXPECT_TRUE(input.Touches().empty()) << "the finger goes with the stick";
}

TEST(StickMotion, AnOvershotFingerComesBackFirst) {
  const TestScene scene;
  JoystickContainer preset;
  preset.mode = JoystickContainer::JoysticModes::Direction;
  StickMotion motion;
  motion.Follow({150, 0}, preset, 100, 0);
  EXPECT_EQ(motion.Follow({-30, 0}, preset, 100, 0), Vec2(100, 0));
  EXPECT_EQ(motion.Follow({-30, 0}, preset, 100, 0), Vec2(90, 0));
}

TEST(StickMotion, OnTheRimItFollowsAFingerUpwards) {
  const TestScene scene;
  JoystickContainer preset;  // its countPoints is 6: the finger's last six steps count
  StickMotion motion;
  motion.Follow({200, 0}, preset, 100, 0);
  Vec2 last{0};
  for (int i = 0; i < 12; ++i) last = motion.Follow({0, 5}, preset, 100, 0);
  EXPECT_GT(glm::normalize(last).y, glm::normalize(Vec2(200, 60)).y);
  EXPECT_NEAR(glm::length(last), 100, 1e-3);
}

TEST(InputChecker, KnowsSinceWhenAndWhichWayOnePushes) {
  TestScene scene;
  bool isTouched = true;
  InputChecker checker({.hasInput = [&] { return isTouched; },
                        .horizontalAxis = [] { return 0.5f; },
                        .verticalAxis = [] { return -1.0f; }});
  const auto look = [&](bool touches) {
    isTouched = touches;
    scene.Run(1);
    checker.Update();
    return Vec2(checker.H(), checker.V());
  };
  EXPECT_EQ(look(true), Vec2(0.5f, -1));
  const double start = Clock::Now();
  look(true);
  EXPECT_EQ(checker.StartInputTime(), start);
  EXPECT_EQ(checker.LastInputTime(), Clock::Now());
  EXPECT_EQ(look(false), Vec2(0));
  look(true);
  EXPECT_EQ(checker.StartInputTime(), Clock::Now());
}

// A camera that looks at a wall. AddBox puts other things before or behind the wall.
struct World : testing::Test {
  struct Thing : Component, PointerDown, IClickOutsideHandler, ITouchEndHandler, IZoomHandler {
    void OnPointerDown(PointerEvent&) override { story += Object().name + " pressed\n"; }
    void OnClickOutside(PointerEvent&) override { story += Object().name + " left\n"; }
    void OnTouchEnd() override { story += Object().name + " ended\n"; }
    void OnZooming(const ZoomEventData& zoom) override { story += Object().name + (zoom.Value > 1 ? " nearer\n" : ""); }
  };
  World() {
    story.clear();
    auto& camera = scene.Add<Camera>();
    camera.Object().Add<SceneTouches>();
    AddBox("Wall", 5, 0);
    SceneObject& pointer = SceneObject::Create("Pointer");
    pointer.Add("CinderholtStandaloneInputModule");
    module = pointer.Find<IExtendedInputModule>();
    scene.Frames(2);
  }
  SceneObject& AddBox(const char* name, float away, int layer) {
    SceneObject& box = SceneObject::Create(name);
    box.layer = layer;
    box.SetPosition({0, 0, away});
    box.Add<BoxCollider>();
    box.Add<Thing>();
    return box;
  }
  std::string Click() {
    story.clear();
    Input::Current().Tap({960, 540});
    scene.Frames(3);
    return story;
  }

  inline static std::string story;
  TestScene scene;
  Ref<IExtendedInputModule> module;
};

TEST_F(World, WhatCanBeUsedIsTouchedThroughWalls) {
  EXPECT_EQ(Click(), "Wall pressed\nWall ended\n");
  AddBox("Door", 8, 12);
  EXPECT_EQ(Click(), "Door pressed\nWall left\nDoor ended\n");
  EXPECT_EQ(module->GetPointerCurrentRaycastObject()->name, "Door");
  Input::Current().touchesMoveMouse = false;  // as in the lobby
  Input::Current().Land(0, {10, 10});
  scene.Frames();
  EXPECT_FALSE(module->GetPointerCurrentRaycastObject()) << "where the finger is, not where the mouse was left";
}

TEST_F(World, HearsOfAZoom) {
  story.clear();
  Tell(AddBox("Door", 8, 0), &IZoomHandler::OnZooming, ZoomEventData{.Value = 2});
  EXPECT_EQ(story, "Door nearer\n");
}

TEST_F(World, OnlyTheNamedThingTakesAPress) {
  module->SetClickableObject("Door");
  EXPECT_EQ(Click(), "");
  AddBox("Door (left)", 4, 0);
  EXPECT_EQ(Click(), "Door (left) pressed\nDoor (left) ended\n");
}

TEST(Drags, AreToldInEachStep) {
  TestScene scene;
  ControllersManager::Init();
  auto& events = scene.Add<CustomEventSystem>();
  std::string story;
  const auto tell = [&](const char* what) {
    return [&story, what](const CustomPointerData& data) {
      story += what + std::to_string(int(data.position.x)) + " by " + std::to_string(int(data.delta.x)) + "\n";
    };
  };
  events.OnDrag += Delegate<const CustomPointerData&>(tell("drag "));
  events.OnEndDrag += Delegate<const CustomPointerData&>(tell("end "));
  Clock::SetStepLength(1 / 60.0f);
  Input& input = Input::Current();
  input.Land(1, {10, 0});
  scene.Frames();
  input.Move(1, {15, 0});
  scene.Frames(2);
  input.Lift(1);
  scene.Frames(2);
  EXPECT_EQ(story, "drag 10 by 0\ndrag 15 by 5\ndrag 15 by 0\ndrag 15 by 0\nend 15 by 0\n");
}

}  // namespace
}  // namespace game
