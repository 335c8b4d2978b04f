#include "game/foundation/tools/Collections.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/testing/TestScene.h"
#include "game/foundation/tools/StateTransition.h"

namespace game {
namespace {

TEST(Collections, AQueueGoesByPriorityThenByAge) {
  PriorityQueue<int, char> queue;
  queue.Enqueue(1, 'a');
  queue.Enqueue(1, 'b');
  queue.Enqueue(0, 'c');
  EXPECT_TRUE(queue.Contains('b'));
  std::string order;
  while (std::optional<char> next = queue.Dequeue()) order += *next;
  EXPECT_EQ(order, "cab");
  EXPECT_TRUE(queue.IsEmpty());
}

TEST(Collections, AFullStackForgetsItsBottom) {
  ExtendedStack<int> stack(3);
  for (int i = 1; i <= 4; ++i) stack.Push(i);
  stack.PushOverride(5);
  EXPECT_EQ(std::vector(stack.begin(), stack.end()), (std::vector{5, 3, 2}));
  stack.Remove(3);
  EXPECT_EQ(stack.Pop(), 5);
  EXPECT_EQ(*stack.Peek(), 2);
}

TEST(Collections, ATransitionTellsWhatComesAndWhatGoes) {
  const char *a = "a", *b = "b", *c = "c";
  const auto actions = StateTransition::transit<const char*>({a, nullptr, b}, {b, c});
  EXPECT_EQ(actions.add, std::vector{c});
  EXPECT_EQ(actions.remove, std::vector{a});
}

TEST(Collections, ChanceFollowsWeight) {
  TestScene scene;
  const std::vector<int> weights = {1, 0, 3};
  int counts[4] = {};
  for (int i = 0; i < 4000; ++i) ++counts[*WeighedRandom(weights, [](int weight) { return weight; })];
  EXPECT_NEAR(counts[1], 1000, 100);
  EXPECT_EQ(counts[0], 0);
  const std::vector<int> nothing;
  EXPECT_EQ(WeighedRandom(nothing, [](int weight) { return weight; }), nullptr);
}

}  // namespace
}  // namespace game
