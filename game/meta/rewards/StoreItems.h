#pragma once
#include <optional>
#include <string>
#include <vector>
#include "engine/core/Event.h"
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
  float ExpirationTime = -1;  // on the game's clock; -1: never
  std::vector<VisualElement> VisualElements;
};

struct StoreItemsList : Tracked {
  std::vector<StoreModel> Items;
  Event<> Restored;
  // False: the push is damaged, and nothing has changed.
  bool Restore(const std::string& json);
};

struct ClientReceipt {  // an offer, by its key
  std::string key, platform;
};

struct BattlePassStepModel {
  int Step = 0, ScoreNeed = 0, Score = 0;
  CS_RewardBucket Reward, PremReward;
  bool Collected = false, PremCollected = false;

  static void Fields(auto&& field) {
    using T = BattlePassStepModel;
    field("step", &T::Step);
    field("scoreNeed", &T::ScoreNeed);
    field("score", &T::Score);
    field("reward", &T::Reward);
    field("collected", &T::Collected);
    field("premReward", &T::PremReward);
    field("premCollected", &T::PremCollected);
  }
};
struct BattlePassModel {
  std::string Uid, EndTime;
  std::vector<BattlePassStepModel> Steps;

  static void Fields(auto&& field) {
    using T = BattlePassModel;
    field("uid", &T::Uid);
    field("endTime", &T::EndTime);
    field("steps", &T::Steps);
  }
};
struct BattlePassData : Tracked {
  std::optional<BattlePassModel> Data;  // none: the server hasn't spoken yet
  Event<> Restored;
  // False: the push is damaged, and nothing has changed.
  bool Restore(const std::string& json);
};

}  // namespace game
