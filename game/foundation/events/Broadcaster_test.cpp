#include "game/foundation/events/Broadcaster.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

using enum BroadcasterEventCodes;

struct INamed {
  virtual ~INamed() = default;
  virtual std::string Name() const = 0;
};
struct Player : Tracked, INamed {
  std::string Name() const override { return "Ann"; }
};

struct BroadcasterTest : testing::Test {
  BroadcasterTest() {
    ControllersManager::Init();
    Broadcaster::Init();
  }
  TestScene scene;
};

TEST_F(BroadcasterTest, ArgumentsAreReadByTheirType) {
  Player player;
  EventParams params(true, "text", std::int64_t{7}, Ref<INamed>(player), Vec3(1, 2, 3));
  EventParams copy = params;
  EXPECT_TRUE(params.Next<bool>());
  EXPECT_EQ(params.Next<std::string>(), "text");
  EXPECT_EQ(params.Next<int>(), 0) << "no conversion between numbers";
  EXPECT_EQ(params.Next<Ref<Player>>(), Ref(player));
  EXPECT_EQ(params.Next<Vec3>().z, 3);
  EXPECT_EQ(scene.Log(), "");

  EXPECT_TRUE(copy.Next<bool>()) << "each copy is read from where it was taken";
  EXPECT_EQ(copy.ElementAt<Ref<INamed>>(3)->Name(), "Ann");
  EXPECT_EQ(copy.FirstOf<std::int64_t>(), 7);
  EXPECT_EQ(copy.ElementAt<int>(5), 0);
  EXPECT_EQ(scene.Log(), "Error: Index is 5 but args count is 5\n");
}

TEST_F(BroadcasterTest, AnObjectThatHasEndedReadsAsNone) {
  auto player = std::make_unique<Player>();
  EventParams params{Ref(*player), 1};
  player.reset();
  EXPECT_FALSE(params.Next<Ref<Player>>());
  EXPECT_EQ(params.Next<int>(), 1);
}

TEST_F(BroadcasterTest, ListenersHearInOrderUntilTheyAreTakenOff) {
  struct Listener : Tracked {
    void Hear(EventParams params) { story += name + std::to_string(params.Next<int>()) + " "; }
    void HearOnce(EventParams) {
      story += name + "! ";
      bus->RemoveListener(Shooted, {this, &Listener::HearOnce});
    }
    std::string name, &story;
    IBroadcaster* bus;
    Listener(std::string itsName, std::string& to, IBroadcaster& from) : name(itsName), story(to), bus(&from) {}
  };
  std::string story;
  Listener a("a", story, Bus()), b("b", story, Bus());
  Bus().AddListener(Shooted, {&a, &Listener::Hear});
  Bus().AddListener(Shooted, {&a, &Listener::HearOnce});
  Bus().AddListener(Shooted, {&b, &Listener::Hear});
  Bus().AddListener(Shooted, {&a, &Listener::Hear});
  Bus().Invoke(Shooted, 1);
  Bus().RemoveListener(Shooted, {&a, &Listener::Hear});
  Bus().RemoveListener(Hited, {&a, &Listener::Hear});
  Bus().Invoke(Shooted, 2);
  EXPECT_EQ(story, "a1 a! b1 a1 a2 b2 ");
}

TEST_F(BroadcasterTest, AnObjectHasItsOwnListeners) {
  int heard = 0;
  SceneObject &target = SceneObject::Create("Target"), &other = SceneObject::Create("Other");
  const IBroadcaster::Listener listener = [&](EventParams) { ++heard; };
  Bus().AddListener(target, SetPlayerAsTarget, listener);
  Bus().Invoke(other, SetPlayerAsTarget);
  Bus().Invoke(SetPlayerAsTarget);
  EXPECT_EQ(heard, 0);
  Bus().Invoke(target, SetPlayerAsTarget);
  EXPECT_EQ(heard, 1);
  Bus().RemoveListener(target, SetPlayerAsTarget, listener);
  Bus().Invoke(target, SetPlayerAsTarget);
  EXPECT_EQ(heard, 1);
}

}  // namespace
}  // namespace game
