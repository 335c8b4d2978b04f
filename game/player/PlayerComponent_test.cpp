#include "game/player/PlayerComponent.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"
#include "tests/TestPlayer.h"

namespace game {
namespace {

std::string story;

struct Root : TestCharacter<IPlayerController> {
  using IPlayerController::SetUnInited;
  using IPlayerController::TrySetInited;
};

struct Legs : PlayerComponent {
  Routine InitializationImpl() override {
    story += "prepare ";
    co_await nextFrame();
  }
  void OnPlayerInitialized() override { story += "begin "; }
  void OnPlayerUnInitialized() override { story += "end "; }
};

TEST(PlayerComponent, HearsOfEachLife) {
  TestScene scene;
  story.clear();
  auto& root = scene.Add<Root>();
  auto& legs = root.Object().Add<Legs>();
  const auto note = [](std::string what) { return [what](auto&&...) { story += what + " "; }; };
  root.OnPlayerControllerInitialized(note("asked"));
  root.SetUnInited();  // does nothing before TrySetInited

  for (int life = 0; life < 2; ++life) {
    legs.TryInitialize(note("one"));
    legs.TryInitialize(note("two"));
    scene.Frames(2);
    legs.TryInitialize(note("three"));
    root.TrySetInited();
    root.SetUnInited();
  }
  EXPECT_EQ(story,
            "prepare one two three begin asked end "
            "prepare one two three begin end ");
}

}  // namespace
}  // namespace game
