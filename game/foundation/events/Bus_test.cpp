#include "game/foundation/events/Bus.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace game {
namespace {

struct Shot {
  const int& number;
};

TEST(Bus, ListenersHearInOrderUntilTheyAreTakenOffOrEnd) {
  struct Listener : Tracked {
    void Hear(const Shot& shot) { story += name + std::to_string(shot.number) + " "; }
    void HearOnce() {
      story += name + "! ";
      Bus::On<Shot>() -= {this, &Listener::HearOnce};
    }
    std::string name, &story;
    Listener(std::string itsName, std::string& to) : name(itsName), story(to) {}
  };
  TestScene scene;
  std::string story;
  Listener a("a", story);
  auto b = std::make_unique<Listener>("b", story);
  Bus::On<Shot>() += {&a, &Listener::Hear};
  Bus::On<Shot>() += {&a, &Listener::HearOnce};
  Bus::On<Shot>() += {b.get(), &Listener::Hear};
  Bus::On<Shot>() += {&a, &Listener::Hear};
  Bus::Raise(Shot{1});
  Bus::On<Shot>() -= {&a, &Listener::Hear};
  Bus::Raise(Shot{2});
  b.reset();
  Bus::Raise(Shot{3});
  EXPECT_EQ(story, "a1 a! b1 a1 a2 b2 a3 ");
}

TEST(Bus, AnObjectHasItsOwnListeners) {
  TestScene scene;
  int heard = 0;
  SceneObject &target = SceneObject::Create("Target"), &other = SceneObject::Create("Other");
  Bus::On<Shot>(target) += [&] { ++heard; };
  Bus::Raise(other, Shot{1});
  Bus::Raise(Shot{1});
  EXPECT_EQ(heard, 0);
  Bus::Raise(target, Shot{1});
  EXPECT_EQ(heard, 1);
}

}  // namespace
}  // namespace game
