#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "game/meta/WireRecords.h"

namespace game {

struct StoreModel {
  struct VisualElement {
    enum class ElementType { Image, Text };
    int PointId = 0;
    ElementType Type = ElementType::Image;
    int Size = 0, Rotation = 0;
    std::string Value;  // id of a sprite, or the text

    static void Fields(auto&& field) {
      using T = VisualElement;
      field("p", &T::PointId);
      field("t", &T::Type);
      field("s", &T::Size);
      field("r", &T::Rotation);
      field("v", &T::Value);
    }
  };
  std::string Cdh_Key, Google_Key, Apple_Key;
  CS_RewardBucket Bucket;
  CS_Coin Price;
  int Tier = 0, Category = 0;
  std::int64_t time = 0;      // when the offer ends, unix seconds; 0 or less: never
  std::string style;          // the card's layout, as JSON
  float ExpirationTime = -1;  // when the offer ends on the game's clock; -1: never
  std::vector<VisualElement> VisualElements;

  static void Fields(auto&& field) {
    using T = StoreModel;
    field("cdh_key", &T::Cdh_Key);
    field("google_key", &T::Google_Key);
    field("apple_key", &T::Apple_Key);
    field(CamelCase<&T::Bucket, &T::Price, &T::Tier>);
    field("cat", &T::Category);
    field(Names<&T::time, &T::style>);
  }
};

struct StoreItemsList {  // the push "prem_store"
  std::vector<StoreModel> Items;
  bool Settle();
  static void Fields(auto&& field) { field(CamelCase<&StoreItemsList::Items>); }
};

struct ClientReceipt {  // names an offer that is bought
  std::string key, platform;
};

struct BattlePassStepModel {
  int Step = 0, ScoreNeed = 0, Score = 0;
  CS_RewardBucket Reward, PremReward;
  bool Collected = false, PremCollected = false;

  static void Fields(auto&& field) {
    using T = BattlePassStepModel;
    field(CamelCase<&T::Step, &T::ScoreNeed, &T::Score, &T::Reward, &T::Collected, &T::PremReward, &T::PremCollected>);
  }
};
struct BattlePassData {  // the push "battle_pass"
  std::string Uid, EndTime;
  std::vector<BattlePassStepModel> Steps;  // empty: the server has sent no battle pass yet

  static void Fields(auto&& field) {
    using T = BattlePassData;
    field(CamelCase<&T::Uid, &T::EndTime, &T::Steps>);
  }
};

}  // namespace game
