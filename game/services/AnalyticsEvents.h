#pragma once
#include <string>
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// One struct for each event. It is sent under its name, with its fields and those of its bases.
struct TrackEventRequest {
  std::string Social, SocialId, ClientVersion, Platform, UserCountry;
  bool DeveloperFlag = false;
  int UserLevel = 0;
  virtual ~TrackEventRequest() = default;
  virtual int EventId() const = 0;
  virtual std::string AnalyticsEventName() const = 0;

  static void Fields(auto&& field) {
    using T = TrackEventRequest;
    field("social", &T::Social);
    field("socialId", &T::SocialId);
    field("clientVersion", &T::ClientVersion);
    field("platform", &T::Platform);
    field("userCountry", &T::UserCountry);
    field("developerFlag", &T::DeveloperFlag);
    field("userLevel", &T::UserLevel);
  }
};

std::string EventName(int number);  // 20011: "levelUp"

template <int Number> struct TrackEvent : TrackEventRequest {
  int EventId() const override { return Number; }
  std::string AnalyticsEventName() const override { return EventName(Number); }
};

struct CharacterEditTutorialStepEvent : TrackEvent<20001> {
  int TutorialStep = 0;

  static void Fields(auto&& field) {
    using T = CharacterEditTutorialStepEvent;
    TrackEvent<20001>::Fields(field);
    field("tutorialStep", &T::TutorialStep);
  }
};
struct BattleStartTutorialStepEvent : TrackEvent<20002> {
  int TutorialStep = 0;

  static void Fields(auto&& field) {
    using T = BattleStartTutorialStepEvent;
    TrackEvent<20002>::Fields(field);
    field("tutorialStep", &T::TutorialStep);
  }
};
struct BattleFinishTutorialStepEvent : TrackEvent<20003> {
  int TutorialStep = 0;

  static void Fields(auto&& field) {
    using T = BattleFinishTutorialStepEvent;
    TrackEvent<20003>::Fields(field);
    field("tutorialStep", &T::TutorialStep);
  }
};
template <int Number> struct BaseMatchEvent : TrackEvent<Number> {
  std::string CharacterName, MatchAbility, MatchID, MatchType, MatchMap;
  std::string MatchAllies, MatchOpponents, MatchWeapons;  // as JSON
  void FillMatchData();                                   // from the match that runs

  static void Fields(auto&& field) {
    using T = BaseMatchEvent;
    TrackEvent<Number>::Fields(field);
    field("characterName", &T::CharacterName);
    field("matchAbility", &T::MatchAbility);
    field("matchID", &T::MatchID);
    field("matchType", &T::MatchType);
    field("matchMap", &T::MatchMap);
    field("matchAllies", &T::MatchAllies);
    field("matchOpponents", &T::MatchOpponents);
    field("matchWeapons", &T::MatchWeapons);
  }
};
struct MatchStartedEvent : BaseMatchEvent<20004> {};
struct MatchQuitEvent : BaseMatchEvent<20005> {};
struct MatchFinishedEvent : BaseMatchEvent<20006> {
  std::string MatchAction, MatchResult;
  float MatchKDA = 0;
  int MatchScore = 0, MatchFpsAvg = 0;

  static void Fields(auto&& field) {
    using T = MatchFinishedEvent;
    BaseMatchEvent<20006>::Fields(field);
    field("matchAction", &T::MatchAction);
    field("matchResult", &T::MatchResult);
    field("matchKDA", &T::MatchKDA);
    field("matchScore", &T::MatchScore);
    field("matchFpsAvg", &T::MatchFpsAvg);
  }
};
struct MatchRewardEvent : TrackEvent<20007> {
  std::string MatchID, SkinsReceived;
  int CurrencyHardReceived = 0, CurrencySoftReceived = 0, ExperienceReceived = 0, UserXP = 0;

  static void Fields(auto&& field) {
    using T = MatchRewardEvent;
    TrackEvent<20007>::Fields(field);
    field("matchID", &T::MatchID);
    field("skinsReceived", &T::SkinsReceived);
    field("currencyHardReceived", &T::CurrencyHardReceived);
    field("currencySoftReceived", &T::CurrencySoftReceived);
    field("experienceReceived", &T::ExperienceReceived);
    field("userXP", &T::UserXP);
  }
};
struct CharacterCosmeticsEvent : TrackEvent<20008> {
  std::string CharacterName, CharacterCosmeticFace, CharacterCosmeticHeadgear, CharacterCosmeticSkin, CharacterGender;

  static void Fields(auto&& field) {
    using T = CharacterCosmeticsEvent;
    TrackEvent<20008>::Fields(field);
    field("characterName", &T::CharacterName);
    field("characterCosmeticFace", &T::CharacterCosmeticFace);
    field("characterCosmeticHeadgear", &T::CharacterCosmeticHeadgear);
    field("characterCosmeticSkin", &T::CharacterCosmeticSkin);
    field("characterGender", &T::CharacterGender);
  }
};
struct ItemPurchaseEvent : TrackEvent<20009> {
  std::string ItemID;
  int currencyHardSpent = 0, currencySoftSpent = 0;

  static void Fields(auto&& field) {
    using T = ItemPurchaseEvent;
    TrackEvent<20009>::Fields(field);
    field("itemID", &T::ItemID);
    field("currencyHardSpent", &T::currencyHardSpent);
    field("currencySoftSpent", &T::currencySoftSpent);
  }
};
struct ItemUpgradeEvent : TrackEvent<20010> {
  std::string ItemID;
  int currencyHardSpent = 0, currencySoftSpent = 0;

  static void Fields(auto&& field) {
    using T = ItemUpgradeEvent;
    TrackEvent<20010>::Fields(field);
    field("itemID", &T::ItemID);
    field("currencyHardSpent", &T::currencyHardSpent);
    field("currencySoftSpent", &T::currencySoftSpent);
  }
};
struct LevelUpEvent : TrackEvent<20011> {};
struct OptionsEvent : TrackEvent<20012> {
  std::string OptionName, OptionSwitch;

  static void Fields(auto&& field) {
    using T = OptionsEvent;
    TrackEvent<20012>::Fields(field);
    field("optionName", &T::OptionName);
    field("optionSwitch", &T::OptionSwitch);
  }
};
struct ErrorEvent : TrackEvent<20013> {
  std::string ErrorMessage;

  static void Fields(auto&& field) {
    using T = ErrorEvent;
    TrackEvent<20013>::Fields(field);
    field("errorMessage", &T::ErrorMessage);
  }
};
struct SessionFirstInitEvent : TrackEvent<30000> {};
struct SessionInitEvent : TrackEvent<30002> {
  int UserXP = 0, CurrencySoftCurrent = 0, CurrencyHardCurrent = 0;

  static void Fields(auto&& field) {
    using T = SessionInitEvent;
    TrackEvent<30002>::Fields(field);
    field("userXP", &T::UserXP);
    field("currencySoftCurrent", &T::CurrencySoftCurrent);
    field("currencyHardCurrent", &T::CurrencyHardCurrent);
  }
};
struct SessionEndEvent : TrackEvent<30004> {
  int UserXP = 0, CurrencySoftCurrent = 0, CurrencyHardCurrent = 0;

  static void Fields(auto&& field) {
    using T = SessionEndEvent;
    TrackEvent<30004>::Fields(field);
    field("userXP", &T::UserXP);
    field("currencySoftCurrent", &T::CurrencySoftCurrent);
    field("currencyHardCurrent", &T::CurrencyHardCurrent);
  }
};

}  // namespace game
