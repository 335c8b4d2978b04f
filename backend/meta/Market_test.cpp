#include "backend/meta/Market.h"

#include <gtest/gtest.h>

namespace backend {

namespace {

TEST(Market, EachKindOfThingIsThereOnceItIsGiven) {
  const Json before = Json::parse(R"({"m": {"e": 0, "s": 1, "h": 2}, "pbi": {"pte": 0}, "wl": [{"i": 7, "e": 10}],
      "di": {"sk_items": [], "sk_head": [], "sk_body": [], "sk_avatar": [], "sk_wpns": []}})");
  const struct {
    int kind;
    const char *value, *place, *there;
  } cases[] = {
      {0, "s:10,h:5", "/m", R"({"e":0,"s":11,"h":7})"},
      {1, "3:0", "/di/sk_items", "[3]"},
      {1, "3:1", "/di/sk_head", "[3]"},
      {1, "3:2", "/di/sk_body", "[3]"},
      {1, "3:3", "/di/sk_avatar", "[3]"},
      {2, "60", "/pbi/pte", "1060"},
      {3, "7:2", "/di/sk_wpns", "[2]"},
      {5, "7:300", "/wl/0/e", "310"},
  };
  for (const auto& c : cases) {
    Json package = before;
    const Json item = {{"type_id", c.kind}, {"value", c.value}};
    market::Give({}, package, {{"items", {item}}}, /*utc=*/1000);
    const Json::json_pointer place(c.place);
    EXPECT_EQ(package[place].dump(), c.there) << c.kind << " " << c.value;
    package[place] = before[place];
    EXPECT_EQ(package, before) << "and nothing else";
  }
}

// The mask is sold for both body types at once. It is offered to players who lack it for the body type that they have.
TEST(Market, OffersNoClothesThatOneWearsForTheOtherBodysSake) {
  const Tables tables{.cfg = Json::parse(R"({"skin_items": [{"id": 3, "gt": 0}, {"id": 103, "gt": 1}]})")};
  const Json mask = Json::parse(R"({"bucket": {"items": [{"type_id": 1, "value": "3:0"},
                                                         {"type_id": 1, "value": "103:0"}]}})");
  const auto isOffered = [&](int body, const Json& owned) {
    return market::IsOfUse(tables, {{"pbi", {{"st", body}}}, {"di", {{"sk_items", owned}}}}, mask, /*utc=*/0);
  };
  EXPECT_TRUE(isOffered(0, Json::array()));
  EXPECT_FALSE(isOffered(0, {3}));
  EXPECT_TRUE(isOffered(1, {3})) << "she has none";
}

}  // namespace

}  // namespace backend
