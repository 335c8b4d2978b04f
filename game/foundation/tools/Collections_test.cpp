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
  stack.Add(1);
  EXPECT_EQ(std::vector(stack.begin(), stack.end()), (std::vector{3, 2, 1}))
      << "or its top, for one more at the bottom";
  stack.PushOverride(5);
  EXPECT_EQ(std::vector(stack.begin(), stack.end()), (std::vector{5, 2, 1}));
  stack.Remove(2);
  EXPECT_EQ(stack.Pop(), 5);
  EXPECT_EQ(*stack.Peek(), 1);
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

TEST(Collections, SomethingCanBeTakenOutOfAStack) {
  RemovableStack<const char*> stack;
  std::string story;
  stack.Changed += [&](const char* const& item, bool added) { story += (added ? "+" : "-") + std::string(item); };
  const char *a = "a", *b = "b";
  for (const char* item : {a, b, a}) stack.Push(item);
  stack.Push(nullptr);
  stack.Push(b, /*isUnique=*/true);
  EXPECT_EQ(stack.Pop(), b);
  EXPECT_EQ(stack.Pop(), a) << "both of them";
  EXPECT_EQ(stack.Pop(), std::nullopt);
  stack.Dispose();
  stack.Push(a);
  EXPECT_EQ(story, "+a+b+a-b+b-b-a");
}

TEST(Collections, SequencesAreAsked) {
  struct Row {
    char name;
    int value;
  };
  const std::vector<Row> rows = {{'a', 2}, {'b', 5}, {'c', 5}, {'d', 2}}, none;
  EXPECT_EQ(MaxBy(rows, &Row::value)->name, 'c') << "the last of equal ones";
  EXPECT_EQ(MinBy(rows, &Row::value)->name, 'd');
  EXPECT_EQ(MaxBy(none, &Row::value), nullptr);
  const auto is = [](int value) { return [value](const Row& row) { return row.value == value; }; };
  EXPECT_EQ(FirstOrAny(rows, is(5))->name, 'b');
  EXPECT_EQ(FirstOrAny(rows, is(7))->name, 'd');
  EXPECT_EQ(FirstOrAny(none, is(7)), nullptr);
  EXPECT_EQ(FirstIndexOf(rows, is(5), -1), 1);
  EXPECT_EQ(FirstIndexOf(rows, is(7), -1), -1);
  const std::vector<const Row*> pointers = {nullptr, rows.data()};
  EXPECT_EQ(FirstIndexOf(
                pointers, [](const Row*) { return true; }, -1),
            1);
  EXPECT_TRUE(Same(none, &Row::value));
  EXPECT_FALSE(Same(rows, &Row::value));
  EXPECT_TRUE(Same(std::vector{3, 3, 3}));
  const std::tuple<int, int, int> lasts[] = {{1, 5, -1}, {2, 3, -1}, {3, 1, -1}, {4, -1, -1}, {0, -1, -1}};
  for (const auto& [count, ofA, ofX] : lasts) {
    EXPECT_EQ(lastIndexOf("banana", 'a', count), ofA) << count;
    EXPECT_EQ(lastIndexOf("banana", 'x', count), ofX) << count;
  }
  const std::tuple<int, int, int, int> rings[] = {{0, 3, 1, 2}, {2, 3, 0, 1}, {0, 1, 0, 0}, {5, 0, 5, 5}};
  for (const auto& [current, count, next, previous] : rings) {
    EXPECT_EQ(loopedIndex(current, count, true), next);
    EXPECT_EQ(loopedIndex(current, count, false), previous);
  }
}

}  // namespace
}  // namespace game
