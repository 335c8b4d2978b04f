#include <gtest/gtest.h>

#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

std::string story;

struct Witness : Component, TriggerEnter, TriggerStay, TriggerExit {
  std::function<void()> atEnter;
  void Tell(const char* what, const Collider& other) {
    story += Object().name + " " + what + " " + other.Object().name + "\n";
  }
  void OnTriggerEnter(Collider& other) override {
    Tell("enters", other);
    if (atEnter) atEnter();
  }
  void OnTriggerStay(Collider& other) override { Tell("stays in", other); }
  void OnTriggerExit(Collider& other) override { Tell("leaves", other); }
};

class TriggerTest : public testing::Test {
 protected:
  TestScene scene;
  SphereCollider& zone = Add<SphereCollider>("Zone");
  CharacterController& player = Add<CharacterController>("Player");

  TriggerTest() {
    zone.trigger = true;
    zone.radius = 2;
    player.Object().SetPosition({10, 0, 0});
    scene.Frames();
    story.clear();
  }
  template <class T> T& Add(std::string name) {
    T& added = scene.Add<T>(std::move(name));
    added.Object().template Add<Witness>();
    return added;
  }
  std::string Next() {
    scene.Frames();
    return std::exchange(story, "");
  }
};

TEST_F(TriggerTest, BothSidesHear) {
  player.Object().SetPosition({1.9f, 0, 1.9f});
  EXPECT_EQ(Next(), "") << "he stands beside what is round";
  player.Object().SetPosition({1, 0, 0});
  EXPECT_EQ(Next(), "Zone enters Player\nPlayer enters Zone\nZone stays in Player\nPlayer stays in Zone\n");
  EXPECT_EQ(Next(), "Zone stays in Player\nPlayer stays in Zone\n");
  Physics::SetLayersMeet(0, 0, false);
  EXPECT_EQ(Next(), "Zone leaves Player\nPlayer leaves Zone\n");
  Physics::SetLayersMeet(0, 0, true);
  Next();
  player.Object().SetActive(false);
  EXPECT_EQ(Next(), "Zone leaves Player\n");
  player.Object().SetActive(true);
  Next();
  player.Object().Destroy();
  Next();
  EXPECT_EQ(Next(), "") << "the destroyed aren't reported";
}

// A blast, whose trigger is there for one step only.
struct Blast : Component {
  Routine Flash() {
    Collider& zone = *Object().Find<Collider>();
    zone.Enable(true);
    co_await nextStep();
    zone.Enable(false);
  }
};

TEST_F(TriggerTest, FeelsWhomItIsSwitchedOnOver) {
  zone.Enable(false);
  player.Object().SetPosition({0, 0, 0});
  Next();
  auto& blast = zone.Object().Add<Blast>();
  blast.StartRoutine(blast.Flash());
  EXPECT_EQ(Next(), "Zone enters Player\nPlayer enters Zone\nZone stays in Player\nPlayer stays in Zone\n");
  EXPECT_EQ(Next(), "Zone leaves Player\nPlayer leaves Zone\n");
  EXPECT_EQ(Next(), "");
}

TEST_F(TriggerTest, ListenersMayDestroyAnybody) {
  zone.Object().Find<Witness>()->atEnter = [&] { player.Object().DestroyNow(); };
  player.Object().SetPosition({0, 0, 0});
  EXPECT_EQ(Next(), "Zone enters Player\n");
  EXPECT_EQ(Next(), "");
}

TEST_F(TriggerTest, NobodyFeelsHimself) {
  auto& hand = Add<SphereCollider>("Hand");
  hand.Object().SetParent(player.Object(), Keep::LocalPose);
  auto& wall = Add<BoxCollider>("Wall");
  EXPECT_EQ(Next(), "") << "neither the player his hand, nor the map itself";
  player.Object().SetPosition({0, 0, 0});
  wall.Enable(false);
  EXPECT_EQ(
      Next(),
      "Zone enters Player\nPlayer enters Zone\nZone enters Hand\nHand enters Zone\nPlayer enters Zone\n"
      "Zone stays in Player\nPlayer stays in Zone\nZone stays in Hand\nHand stays in Zone\nPlayer stays in Zone\n")
      << "what moves a collider hears it too";
}

}  // namespace
}  // namespace engine
