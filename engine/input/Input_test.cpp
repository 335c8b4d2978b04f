#include "engine/input/Input.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace engine {
namespace {

std::string Fingers() {
  std::string text;
  constexpr char signs[] = {'b', 'm', 's', 'e', 'c'};  // in the order of TouchPhase
  for (const Touch& touch : Input::Current().Touches()) {
    text += std::to_string(touch.finger) + signs[int(touch.phase)] + std::to_string(int(touch.position.x)) + ' ';
  }
  return text;
}

TEST(Input, FingersKeepTheirNumbers) {
  TestScene scene;
  Input& input = Input::Current();
  std::string story;
  auto frame = [&] {
    scene.Frames();
    story += Fingers() + "| ";
  };
  input.Land(7, {10, 0});
  input.Land(8, {20, 0});
  frame();
  input.Lift(7);
  input.Move(8, {25, 0});
  frame();
  input.Land(9, {30, 0});
  frame();
  input.Cancel(8);
  input.Land(3, {NAN, 0});
  frame();
  EXPECT_EQ(story, "0b10 1b20 | 0e10 1m25 | 1s25 0b30 | 1c25 0s30 | ");
}

TEST(Input, WhatHappensWithinAFrameAddsUp) {
  TestScene scene;
  Input& input = Input::Current();
  input.Land(1, {10, 0});
  input.Land(2, {500, 0});
  scene.Frames();
  for (const float x : {20.0f, 35.0f}) {
    input.Move(1, {x, 0});
    input.Scroll({0, 1});
  }
  scene.Frames();
  EXPECT_EQ(input.FindTouch(0)->delta, Vec2(25, 0));
  EXPECT_EQ(input.MouseScroll(), Vec2(0, 2));
  EXPECT_EQ(input.MousePosition(), Vec2(35, 0)) << "only the first finger is the mouse";
  scene.Frames();
  EXPECT_EQ(input.FindTouch(0)->delta, Vec2(0));
  EXPECT_EQ(input.MouseScroll(), Vec2(0));
}

TEST(Input, QuickTapsAreSeen) {
  TestScene scene;
  Input& input = Input::Current();
  input.Tap({5, 5});
  input.Tap({6, 5});
  scene.Frames();
  EXPECT_EQ(Fingers(), "0b5 1b6 ");
  EXPECT_TRUE(input.WentDown(MouseButton::Left));
  scene.Frames();
  EXPECT_EQ(Fingers(), "0e5 1e6 ");
  EXPECT_TRUE(input.WentUp(MouseButton::Left));
  scene.Frames();
  EXPECT_EQ(Fingers(), "");
  input.Land(1, {5, 5});
  scene.Frames();
  input.Cancel(1);
  scene.Frames();
  EXPECT_TRUE(input.WentUp(MouseButton::Left)) << "nothing stays pressed when the system takes a finger away";
}

TEST(Input, ADoubleClickIsTwoTapsHoweverQuick) {
  TestScene scene;
  for (const bool isDown : {true, false, true, false}) Input::Current().Press(MouseButton::Left, isDown);
  std::string story;
  for (int frame = 0; frame < 5; ++frame) scene.Frames(), story += Fingers() + "| ";
  EXPECT_EQ(story, "0b0 | 0e0 | 0b0 | 0e0 | | ");
}

TEST(Input, MouseIsAFingerOnlyWhileAllowed) {
  TestScene scene;
  Input& input = Input::Current();
  for (bool allowed : {true, false}) {
    input.mouseTouches = allowed;
    input.MoveMouse({40, 0});
    input.Press(MouseButton::Left, true);
    scene.Frames();
    EXPECT_EQ(Fingers(), allowed ? "0b40 " : "");
    input.MoveMouse({50, 0});
    input.Press(MouseButton::Left, false);
    scene.Frames();
    EXPECT_EQ(Fingers(), allowed ? "0e50 " : "");
    EXPECT_TRUE(input.WentUp(MouseButton::Left));
    scene.Frames();
  }
  input.mouseTouches = true;
  input.Press(MouseButton::Left, true);
  scene.Frames();
  input.mouseTouches = false;
  input.Press(MouseButton::Left, false);
  scene.Frames(2);
  EXPECT_EQ(Fingers(), "") << "what it has begun before ends, too";
}

TEST(Input, KeyPressedAndReleasedWithinAFrame) {
  TestScene scene;
  Input& input = Input::Current();
  input.Press(KeyCode{'p'}, true);
  input.Press(KeyCode{'p'}, false);
  input.Type("p");
  scene.Frames();
  EXPECT_TRUE(input.WentDown(KeyCode{'p'}) && input.WentUp(KeyCode{'p'}) && !input.Held(KeyCode{'p'}));
  EXPECT_EQ(input.Typed(), "p");
  scene.Frames();
  EXPECT_FALSE(input.WentDown(KeyCode{'p'}) || input.WentUp(KeyCode{'p'}));
  EXPECT_EQ(input.Typed(), "");
}

TEST(Input, WhatIsHeldCanBeLetGo) {
  TestScene scene;
  Input& input = Input::Current();
  input.Land(7, {10, 0});
  input.Press(KeyCode{'w'}, true);
  scene.Frames();
  input.Land(8, {20, 0});
  input.Press(MouseButton::Right, true);
  input.LetGo();
  scene.Frames();
  EXPECT_EQ(Fingers(), "0c10 1b20 ");
  EXPECT_TRUE(input.WentUp(KeyCode{'w'}) && !input.Held(KeyCode{'w'}) && !input.Held(MouseButton::Right));
  scene.Frames(2);
  EXPECT_EQ(Fingers(), "");
}

}  // namespace
}  // namespace engine
