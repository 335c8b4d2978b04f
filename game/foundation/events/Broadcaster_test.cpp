#include "game/foundation/events/Broadcaster.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace game {
namespace {

struct Shot {
  const int& number;
};

TEST(Broadcaster, ListenersHearInOrderUntilTheyAreTakenOffOrEnd) {
  struct Listener : Tracked {
    void Hear(const Shot& shot) { story += name + std::to_string(shot.number) + " "; }
    void HearOnce() {
      story += name + "! ";
      Broadcaster::On<Shot>() -= {this, &Listener::HearOnce};
    }
    std::string name, &story;
    Listener(std::string itsName, std::string& to) : name(itsName), story(to) {}
  };
  TestScene scene;
  std::string story;
  Listener a("a", story);
  auto b = std::make_unique<Listener>("b", story);
  Broadcaster::On<Shot>() += {&a, &Listener::Hear};
  Broadcaster::On<Shot>() += {&a, &Listener::HearOnce};
  Broadcaster::On<Shot>() += {b.get(), &Listener::Hear};
  Broadcaster::On<Shot>() += {&a, &Listener::Hear};
  Broadcaster::Raise(Shot{1});
  Broadcaster::On<Shot>() -= {&a, &Listener::Hear};
  Broadcaster::Raise(Shot{2});
  b.reset();
  Broadcaster::Raise(Shot{3});
  EXPECT_EQ(story, "a1 a! b1 a1 a2 b2 a3 ");
}

TEST(Broadcaster, AnObjectHasItsOwnListeners) {
  TestScene scene;
  int heard = 0;
  SceneObject &target = SceneObject::Create("Target"), &other = SceneObject::Create("Other");
  Broadcaster::On<Shot>(target) += [&] { ++heard; };
  Broadcaster::Raise(other, Shot{1});
  Broadcaster::Raise(Shot{1});
  EXPECT_EQ(heard, 0);
  Broadcaster::Raise(target, Shot{1});
  EXPECT_EQ(heard, 1);
}

TEST(Broadcaster, TellsWhoListensAndCanForgetAll) {
  struct Radar : Tracked {
    void Hear() { ++heard; }
    int heard = 0;
  };
  TestScene scene;
  Radar radar;
  SceneObject& target = SceneObject::Create("Target");
  Broadcaster::PrintListenersFor("Shot");
  Broadcaster::On<Shot>() += {&radar, &Radar::Hear};
  Broadcaster::On<Shot>(target) += {&radar, &Radar::Hear};
  Broadcaster::PrintListenersFor("Shot");
  EXPECT_EQ(scene.Log(), "Log: No listeners for event with code Shot\nLog: Radar\n");
  Broadcaster::ClearAndRemoveAllListeners();
  Broadcaster::PrintListenersFor("Shot");
  EXPECT_EQ(scene.Log(), "Log: No listeners for event with code Shot\n");
  Broadcaster::Raise(Shot{1});
  Broadcaster::Raise(target, Shot{1});
  EXPECT_EQ(radar.heard, 0);
}

}  // namespace
}  // namespace game
