/*
 * Checks reading and writing of plain records as JSON, using two types that are never registered.
 * The tests read texts into a Purse and then look at single members or compare whole records by
 * the text WriteJson makes of them, since the types have no comparison of their own. Where a read
 * must fail, the untouched target matters as much as the result.
 */
#include "engine/assets/Record.h"

#include <gmock/gmock.h>

#include "engine/assets/Curve.h"
#include "engine/core/Random.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

// The gap matters: Lead is 5, and 1 to 3 are valid bytes without a name.
enum class Metal : std::uint8_t { Iron, Gold = 4, Lead };

struct Coin {
  Metal metal = Metal::Iron;
  float weight = 0.1f;
  std::optional<int> year;
};

// Holds a list of its own type, so its description has to refer back to itself.
struct Purse {
  std::string owner = "nobody";
  std::vector<Coin> coins;
  std::map<Metal, std::int64_t> counts;
  std::uint8_t pockets = 2;
  Vec3 position{1, 2, 3};
  Curve weightByAge;
  std::vector<Purse> inside;
};

TEST(Record, IsWrittenCompactlyAndReadBack) {
  // Spelled exactly as the writer does it, so that one comparison checks the whole record: enums
  // are numbers as values but names as map keys, an empty year is null, and 2 is written as 2.0
  // for a float.
  const std::string text =
      R"({"owner":"Ann","coins":[{"metal":4,"weight":0.1,"year":null},{"metal":0,"weight":2.0,"year":1804}],)"
      R"("counts":{"Gold":1},"pockets":3,"position":{"x":1.0,"y":2.0,"z":3.0},"weightByAge":[[0.0,1.0],[2.5,3.0,0.5,null]],)"
      R"("inside":[{"owner":"nobody","coins":[],"counts":{},"pockets":2,"position":{"x":1.0,"y":2.0,"z":3.0},)"
      R"("weightByAge":[],"inside":[]}]})";
  Purse purse;
  ASSERT_TRUE(ReadJson(text, purse));
  EXPECT_EQ(purse.coins[1].year, 1804);
  EXPECT_EQ(WriteJson(purse), text);
  EXPECT_THAT(WriteJson(purse, {.enumNames = true}), testing::HasSubstr(R"("metal":"Gold")"));
}

// Each text but the last puts a good owner before the fault, so a reader that wrote straight into
// the target would leave "Ann" behind and fail the last comparison.
TEST(Record, IsReadWholeOrNotAtAll) {
  const std::pair<const char*, const char*> faults[] = {
      {R"({"owner": "Ann", "pockets": 256})", "Purse.pockets: the number doesn't fit into unsigned char"},
      {R"({"owner": "Ann", "pockets": 2.5})", "Purse.pockets: the number doesn't fit into unsigned char"},
      {R"({"owner": "Ann", "coins": [{}, {"metal": "Tin"}]})", "Purse.coins[1].metal: needs Metal, not this string"},
      {R"({"owner": "Ann", "position": {"x": 1e39}})", "Purse.position.x: the number doesn't fit into float"},
      {R"({"owner": "Ann", "position": {"x": "nan"}})", "Purse.position.x: needs float, not this string"},
      {R"({"owner": "Ann", "coins": {}})", "Purse.coins: needs a list, not object"},
      {R"({"owner": "Ann", "coins": [})", "Purse: this is no JSON"},
      {"{\"owner\": \"\xFF\"}", "Purse: this is no JSON"},
  };
  TestScene scene;
  for (const auto& [text, line] : faults) {
    Purse purse;
    EXPECT_FALSE(ReadJson(text, purse));
    EXPECT_EQ(scene.Log(), "Error: " + std::string(line) + "\n");
    EXPECT_EQ(WriteJson(purse), WriteJson(Purse()));
  }
}

TEST(Record, AnyTextIsSafe) {
  TestScene scene;
  const std::string whole =
      R"({"owner":"Ann","coins":[{"metal":4,"weight":0.1,"year":null},{"metal":0,"year":1804}],"pockets":3,)"
      R"("counts":{"Gold":1},"position":[1,2,3],"weightByAge":[[0,1]],"inside":[{"inside":[]}]})";
  const std::string pieces = "{}[]:,\"0123456789.e-\\untrsflx \xC3";
  // The fixed seed makes a failing text come up again on the next run.
  Random random(1);
  int good = 0;
  for (int round = 0; round < 20000; ++round) {
    std::string text = whole;
    // Makes one to four changes, as Below(4) gives 0 to 3 and the loop runs down to 0.
    for (int i = random.Below(4); i >= 0; --i) {
      const auto at = static_cast<std::size_t>(random.Below(static_cast<int>(text.size())));
      const char piece = pieces[static_cast<std::size_t>(random.Below(static_cast<int>(pieces.size())))];
      random.Below(2) ? text[at] = piece : text.insert(at, 1, piece)[at];
    }
    Purse purse;
    if (!ReadJson(text, purse)) continue;
    ++good;
    Purse again;
    // Damaged text may still be valid JSON with other values; what was read from it must survive
    // being written and read again.
    ASSERT_TRUE(ReadJson(WriteJson(purse), again));
    ASSERT_EQ(WriteJson(again), WriteJson(purse)) << text;
  }
  // Guards against a test that passes because hardly any text gets as far as the round trip.
  EXPECT_GT(good, 1000);
  Purse purse;
  // Deep nesting has to be refused before it uses up the stack.
  EXPECT_FALSE(ReadJson(std::string(100000, '['), purse));
}

TEST(Record, ManyKeysDoNotStopTheGame) {
  // withKeys(2) gives {"0":1,"1":1}: the last comma is replaced by the brace, so count must be at
  // least 1.
  const auto withKeys = [](int count) {
    std::string text = "{";
    for (int i = 0; i < count; ++i) text += '"' + std::to_string(i) + "\":1,";
    text.back() = '}';
    return text;
  };
  Purse purse;
  EXPECT_TRUE(ReadJson(withKeys(4000), purse));
  EXPECT_FALSE(ReadJson(withKeys(100'000), purse)) << "reading them takes a quarter of a minute";
}

TEST(Record, ConvertsWhatLosesNothing) {
  Purse purse;
  purse.coins.resize(3);
  // Covers a number read as text, texts read as numbers and 3.0 read as a whole number. The null
  // leaves position alone, and the one coin replaces all three.
  ASSERT_TRUE(ReadJson(R"({"owner": 12, "pockets": "7", "unknown": [1], "position": null, "coins": [{"weight": "0.5",
                           "metal": "Lead", "year": 3.0}]})",
                       purse));
  EXPECT_EQ(purse.owner, "12");
  EXPECT_EQ(purse.pockets, 7);
  EXPECT_EQ(purse.position, Vec3(1, 2, 3));
  ASSERT_EQ(purse.coins.size(), 1u);
  EXPECT_EQ(purse.coins[0].weight, 0.5f);
  EXPECT_EQ(purse.coins[0].metal, Metal::Lead);
  ASSERT_TRUE(ReadJson(R"({"year": null})", purse.coins[0]));
  EXPECT_FALSE(purse.coins[0].year);
}

TEST(Record, KnowsTheNamesOfValuesAndClasses) {
  EXPECT_EQ(EnumName(Metal::Gold), "Gold");
  EXPECT_EQ(EnumName(static_cast<Metal>(1)), "");
  EXPECT_EQ(EnumValue<Metal>("gold", true), Metal::Gold);
  EXPECT_EQ(EnumValue<Metal>("gold"), std::nullopt);
  EXPECT_EQ(EnumValue<Metal>("5"), Metal::Lead);
  EXPECT_EQ(EnumValue<Metal>("256"), std::nullopt);
  EXPECT_EQ(NameOf<Purse>(), "Purse");
  // Only the beginning is compared, since the spelling of the arguments depends on the compiler
  // and its library.
  EXPECT_EQ(NameOf<std::vector<Purse>>().substr(0, 7), "vector<");
}

}  // namespace
}  // namespace engine
