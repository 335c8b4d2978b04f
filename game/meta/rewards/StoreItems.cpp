#include "game/meta/rewards/StoreItems.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/data/texts/Locale.h"
#include "game/meta/server/PushReader.h"

namespace game {
namespace {

// "prem_store"
struct CS_StoreModel {
  std::string cdh_key, google_key, apple_key;
  CS_RewardBucket bucket;
  CS_Coin price;
  int tier = 0, cat = 0;
  std::int64_t time = 0;  // its end, unix seconds; 0 or less: none
  std::string style;      // the card's layout, as JSON

  static void Fields(auto&& field) {
    using T = CS_StoreModel;
    field("cdh_key", &T::cdh_key);
    field("google_key", &T::google_key);
    field("apple_key", &T::apple_key);
    field("bucket", &T::bucket);
    field("price", &T::price);
    field("tier", &T::tier);
    field("cat", &T::cat);
    field("time", &T::time);
    field("style", &T::style);
  }
};
struct CS_ClientStoreModel {
  std::vector<CS_StoreModel> items;
  static void Fields(auto&& field) { field("items", &CS_ClientStoreModel::items); }
};
struct CS_VisualElementCollection {
  std::vector<StoreModel::VisualElement> e;
  static void Fields(auto&& field) { field("e", &CS_VisualElementCollection::e); }
};

float ToGameTime(std::int64_t unixSeconds) {
  if (unixSeconds <= 0) return -1;
  const std::int64_t left = unixSeconds - static_cast<std::int64_t>(Clock::Utc());
  return static_cast<float>(std::max(Clock::Now() + static_cast<double>(left), 0.0));
}

std::vector<StoreModel::VisualElement> ReadStyle(const std::string& style) {
  CS_VisualElementCollection collection;
  if (style.empty() || !ReadJson(style, collection)) return {};
  return std::move(collection.e);
}

// The server names texts by their keys.
CS_RewardBucket Translated(CS_RewardBucket bucket) {
  for (std::string* text : {&bucket.name, &bucket.desc}) {
    if (!text->empty()) *text = Locale::TryGet(*text);
  }
  return bucket;
}

StoreModel ToModel(const CS_StoreModel& offer) {
  return {
      .Cdh_Key = offer.cdh_key,
      .Google_Key = offer.google_key,
      .Apple_Key = offer.apple_key,
      .Bucket = Translated(offer.bucket),
      .Price = offer.price,
      .Tier = offer.tier,
      .Category = offer.cat,
      .ExpirationTime = ToGameTime(offer.time),
      .VisualElements = ReadStyle(offer.style),
  };
}

}  // namespace

bool StoreItemsList::Restore(const std::string& json) {
  CS_ClientStoreModel store;
  if (!ReadPush(json, store, {"items"})) return false;
  Items.clear();
  std::ranges::transform(store.items, std::back_inserter(Items), ToModel);
  Restored.Raise();
  return true;
}

bool BattlePassData::Restore(const std::string& json) {
  BattlePassModel pass;
  if (!ReadPush(json, pass, {"steps"})) return false;
  Data = std::move(pass);
  Restored.Raise();
  return true;
}

}  // namespace game
