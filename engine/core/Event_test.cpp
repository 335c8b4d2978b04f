#include "engine/core/Event.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace engine {
namespace {

struct Listener : Tracked {
  Listener(std::string ownName, std::string& sharedStory) : name(std::move(ownName)), story(sharedStory) {}
  void Hear(int value) { story += name + std::to_string(value) + " "; }
  std::string name;
  std::string& story;
};

TEST(Event, CallsInTheOrderOfAddingAndForgetsTheNewestEqualOne) {
  std::string story;
  Listener a("a", story), b("b", story);
  Event<int> event;
  event += {&a, &Listener::Hear};
  event += {&b, &Listener::Hear};
  event += {&a, &Listener::Hear};
  event.Raise(1);
  event -= {&a, &Listener::Hear};
  event -= {&a, &Listener::Hear};
  event -= {&a, &Listener::Hear};
  event.Raise(2);
  EXPECT_EQ(story, "a1 b1 a1 b2 ");
}

TEST(Event, ARaiseGoesThroughTheListAsItWas) {
  std::string story;
  Listener removed("removed", story), added("added", story);
  auto destroyed = std::make_unique<Listener>("destroyed", story);
  Event<int> event;
  event += [&](int) {
    event -= {&removed, &Listener::Hear};
    event += {&added, &Listener::Hear};
    destroyed.reset();
  };
  event += {&removed, &Listener::Hear};
  event += {destroyed.get(), &Listener::Hear};
  event.Raise(1);
  EXPECT_EQ(story, "removed1 ");
  EXPECT_EQ(event.Count(), 2u);
}

TEST(Event, SurvivesItsOwnEndDuringARaise) {
  auto event = std::make_unique<Event<>>();
  int calls = 0;
  *event += [&] { event.reset(); };
  *event += [&] { ++calls; };
  event->Raise();
  EXPECT_EQ(calls, 1);
}

TEST(Event, AThrowingListenerEndsTheRaise) {
  Event<> event;
  int calls = 0;
  event += [] { throw std::runtime_error("no"); };
  event += [&] { ++calls; };
  EXPECT_THROW(event.Raise(), std::runtime_error);
  EXPECT_EQ(calls, 0);
}

TEST(Delegate, EqualMeansSameReceiverAndMethod) {
  std::string story;
  Listener a("a", story), b("b", story);
  using Hears = Delegate<int>;
  EXPECT_EQ(Hears(&a, &Listener::Hear), Hears(&a, &Listener::Hear));
  EXPECT_NE(Hears(&a, &Listener::Hear), Hears(&b, &Listener::Hear));
  const Hears lambda = [](int) {};
  const Hears copy = lambda;
  EXPECT_EQ(lambda, copy);
  EXPECT_NE(lambda, Hears([](int) {}));
}

TEST(Ref, ReadsAsNoneOnceItsObjectIsGone) {
  struct Interface {
    virtual ~Interface() = default;
  };
  struct Thing : Tracked, Interface {};
  auto thing = std::make_unique<Thing>();
  const Ref<Thing> ref = *thing;
  const Ref<Interface> byInterface = ref;
  EXPECT_EQ(byInterface.Get(), thing.get());
  thing.reset();
  const Thing successor;  // takes the destroyed one's slot, but has another id
  EXPECT_FALSE(ref);
  EXPECT_TRUE(byInterface == nullptr);
  EXPECT_THROW(*ref, std::logic_error);
  EXPECT_EQ(ref, Ref<Thing>(ref));
}

}  // namespace
}  // namespace engine
