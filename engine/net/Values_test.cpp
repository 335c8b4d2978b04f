#include "engine/net/Values.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/net/Calls.h"
#include "engine/net/StateStream.h"

namespace engine {

namespace {

enum class Slot : std::uint8_t { Main, Second };

TEST(Bytes, EveryKindComesBackAndBadOnesFail) {
  ByteWriter writer;
  writer.Put(true), writer.Put(Slot::Second), writer.Put(std::int16_t{-2}), writer.Put(-70000), writer.Put(1.5f);
  writer.Put(0.1), writer.Put(Vec3(1, 2, 3)), writer.Put("Zoë");
  ByteReader reader(writer.Written());
  EXPECT_EQ(reader.Get<bool>(), true);
  EXPECT_EQ(reader.Get<Slot>(), Slot::Second);
  EXPECT_EQ(reader.Get<std::int16_t>(), -2);
  EXPECT_EQ(reader.Get<std::int32_t>(), -70000);
  EXPECT_EQ(reader.Get<float>(), 1.5f);
  EXPECT_EQ(reader.Get<double>(), 0.1);
  EXPECT_EQ(reader.Get<Vec3>(), Vec3(1, 2, 3));
  EXPECT_EQ(reader.Get<std::string>(), "Zoë");
  EXPECT_TRUE(reader.Ok());
  EXPECT_EQ(reader.Get<int>(), 0);
  EXPECT_FALSE(reader.Ok());

  EXPECT_THROW(ByteWriter().Put(std::string(32768, 'x')), std::length_error);
  const Bytes unnamed{7}, neither{2}, longText{255, 0, 'x'}, infinite{0, 0, 0x80, 0x7F};
  const auto fails = [](const Bytes& bytes, auto get) {
    ByteReader from(bytes);
    get(from);
    return !from.Ok() && from.Left() == 0;
  };
  EXPECT_TRUE(fails(unnamed, [](ByteReader& from) { EXPECT_EQ(from.Get<Slot>(), Slot::Main); }));
  EXPECT_TRUE(fails(neither, [](ByteReader& from) { EXPECT_FALSE(from.Get<bool>()); }));
  EXPECT_TRUE(fails(longText, [](ByteReader& from) { EXPECT_EQ(from.Get<std::string>(), ""); }));
  EXPECT_TRUE(fails(infinite, [](ByteReader& from) { EXPECT_EQ(from.Get<float>(), 0); }));
}

TEST(Bytes, PayloadsGrowInTheirOwnSteps) {
  const auto size = [](std::size_t written) {
    ByteWriter writer;
    for (std::size_t i = 0; i < written; ++i) writer.Put(std::uint8_t{1});
    return writer.Payload().size();
  };
  EXPECT_EQ(size(0), 64u);
  EXPECT_EQ(size(63), 64u);
  EXPECT_EQ(size(64), 96u) << "one zero stays at the end";
  EXPECT_EQ(size(96), 144u);
  EXPECT_EQ(size(216), 324u);
}

TEST(NetValues, EveryKindComesBack) {
  const NetValues all{std::monostate{},
                      true,
                      std::uint8_t{3},
                      std::int16_t{-4},
                      5,
                      6.5f,
                      7.5,
                      "eight",
                      Bytes{9},
                      std::vector<std::int32_t>{10, 11},
                      Vec3(12),
                      Quat(1, 0, 0, 0),
                      std::vector<Vec3>{Vec3(13)},
                      std::vector<Quat>{},
                      Actor{14}};
  std::string bytes;
  Write(all, bytes);
  EXPECT_EQ(ReadValues(bytes), all);
  for (std::size_t length = 1; length < bytes.size(); ++length) {
    const auto part = ReadValues(std::string_view(bytes).substr(0, length));
    EXPECT_TRUE(!part || part->size() < all.size());
  }
  for (const NetValue& value : all) {
    bytes.clear(), Write({value}, bytes);
    EXPECT_EQ(ReadValues(bytes), NetValues{value}) << "kind " << value.index() << ", with nothing behind it";
  }
  EXPECT_THROW(Write({std::numeric_limits<float>::infinity()}, bytes), std::domain_error);
  EXPECT_EQ(ReadValues(std::string("\x05\x00\x00\x80\x7F", 5)), std::nullopt) << "an infinite float";
  bytes.clear(), Write({Quat(2, 0, 0, 0)}, bytes);
  EXPECT_EQ(ReadValues(bytes), NetValues{Quat(1, 0, 0, 0)}) << "a turn, and no stretching";
  EXPECT_EQ(ReadValues(std::string("\x09\xFF\xFF\xFF\x7F", 5)), std::nullopt) << "a list longer than the packet";
  EXPECT_EQ(ReadValues("\x0F"), std::nullopt) << "a kind that isn't there";
}

// Writes down the calls that reach it.
struct Player : NetCalls {
  void SetHealth(std::int16_t health, std::int16_t) { story += "health " + std::to_string(health) + " "; }
  void Damage(Slot slot, const std::string& bot, const Caller& caller) {
    story += "damage " + std::to_string(static_cast<int>(slot)) + bot + " from " +
             std::to_string(caller.player.number) + " ";
  }
  void Anything(NetValue value) { story += "kind " + std::to_string(value.index()) + " "; }
  void ListCalls(Calls& calls) override {
    calls.On<From::Controller, &Player::SetHealth>();
    calls.On<From::Anybody, &Player::Damage>();
    calls.On<From::Master, &Player::Anything>();
  }
  std::string story;
};

TEST(Calls, ArgumentsAndRightsMustFit) {
  using enum Calls::Outcome;
  const Caller controller{{3}, 0, true, false}, master{{4}, 0, false, true};
  const std::int16_t five = 5;
  struct Case {
    const Caller& from;
    const char* name;
    NetValues arguments;
    Calls::Outcome outcome;
    const char* story;
  };
  const Case cases[] = {
      {controller, "SetHealth", {five, five}, Made, "health 5 "},
      {controller, "SetHealth", {std::monostate{}, five}, Made, "health 0 "},
      {controller, "SetHealth", {5, 5}, OtherArguments, ""},
      {controller, "SetHealth", {five}, OtherArguments, ""},
      {master, "SetHealth", {five, five}, NoRight, ""},
      {master, "Damage", {std::uint8_t{1}, "x"}, Made, "damage 1x from 4 "},
      {master, "Damage", {std::uint8_t{2}, "x"}, OtherArguments, ""},
      {master, "Anything", {7.0}, Made, "kind 6 "},
      {master, "Nothing", {}, Unknown, ""},
  };
  for (const Case& each : cases) {
    Player player;
    Calls calls(player, each.name, each.arguments, each.from);
    player.ListCalls(calls);
    EXPECT_EQ(calls.Result(), each.outcome) << each.name;
    EXPECT_EQ(player.story, each.story) << each.name;
  }
}

TEST(StateStream, OnlyNewsTravelsAndWhatWasLostIsNoticed) {
  StateWriter writer;
  StateReader reader;
  std::vector<Bytes> parts{{1, 2, 3}, {}};
  std::string story;
  const auto send = [&](bool isLost) {
    const StatePacket packet{1, {{7, {}}, {100001, writer.News(parts)}}};
    const auto came = ReadStates(WriteStates(packet));
    ASSERT_TRUE(came && came->objects.size() == 2 && came->objects[1].id == 100001);
    const auto read = isLost ? std::nullopt : reader.Read(came->objects[1].news, parts.size());
    EXPECT_TRUE(!read || *read == parts);
    story += std::to_string(came->objects[1].news.size()) + (isLost ? "lost " : read ? " " : "? ");
  };
  for (int i = 0; i < 4; ++i) send(false);
  parts[0][1] = 9;  // one byte changes
  for (int i = 0; i < 5; ++i) send(i < 2);
  parts = {{1, 9}, Bytes(40, 5)};
  for (int i = 0; i < 5; ++i) send(i < 3);
  writer = {};
  send(false);
  EXPECT_EQ(story, "8 8 8 2 4lost 4lost 4 2 2 48lost 48lost 48lost 2? 2? 49 ");
  EXPECT_FALSE(ReadStates(Bytes{0, 0, 0, 0, 1, 9, 1})) << "news longer than the packet";
}

}  // namespace

}  // namespace engine
