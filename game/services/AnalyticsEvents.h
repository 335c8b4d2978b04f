#pragma once
#include <optional>
#include <string>

#include "engine/assets/Record.h"
#include "game/foundation/Game.h"
#include "game/foundation/tools/Guid.h"

namespace game {

// Base of all analytics events. Its two ids aren't sent: the analytics service has its own.
struct BaseTrackingEvent {
  std::string RequestId = NewGuid(), AppId = "cdh";

  // The fields that the event's type lists, as JSON.
  template <class Event> static std::string GetBody(const Event& event) {
    return WriteJson(event, {.unsetMembers = false});
  }
};

// Base of the events below. Each is sent under its `Name`, with its own fields and those of this base. Texts that
// aren't set aren't sent.
struct TrackEventRequest : BaseTrackingEvent {
  using Text = std::optional<std::string>;
  Text Social, SocialId, ClientVersion, Platform, UserCountry;
  bool DeveloperFlag = false;
  int UserLevel = 0;

  void ReadProfile() {}  // called just before the event is sent, which may be long after it was made

  static void Fields(auto&& field) {
    using T = TrackEventRequest;
    field(CamelCase<&T::Social, &T::SocialId, &T::ClientVersion, &T::Platform, &T::UserCountry, &T::DeveloperFlag,
                    &T::UserLevel>);
  }
};

struct BaseTutorialStepEvent : TrackEventRequest {
  int TutorialStep = 0;

  static void Fields(auto&& field) {
    using T = BaseTutorialStepEvent;
    TrackEventRequest::Fields(field);
    field(CamelCase<&T::TutorialStep>);
  }
};

struct CharacterEditTutorialStepEvent : BaseTutorialStepEvent {
  static constexpr std::string_view Name = "characterEditTutorialStep";
};
struct BattleStartTutorialStepEvent : BaseTutorialStepEvent {
  static constexpr std::string_view Name = "battleStartTutorialStep";
};
struct BattleFinishTutorialStepEvent : BaseTutorialStepEvent {
  static constexpr std::string_view Name = "battleFinishTutorialStep";
};

struct BaseMatchEvent : TrackEventRequest {
  Text CharacterName, MatchAbility, MatchID, MatchType, MatchMap;
  Text MatchAllies, MatchOpponents, MatchWeapons;  // as JSON

  void FillMatchData();  // takes the values from the match that runs

  static void Fields(auto&& field) {
    using T = BaseMatchEvent;
    TrackEventRequest::Fields(field);
    field(CamelCase<&T::CharacterName, &T::MatchAbility, &T::MatchID, &T::MatchType, &T::MatchMap, &T::MatchAllies,
                    &T::MatchOpponents, &T::MatchWeapons>);
  }
};

struct MatchStartedEvent : BaseMatchEvent {
  static constexpr std::string_view Name = "matchStarted";
};
struct MatchQuitEvent : BaseMatchEvent {
  static constexpr std::string_view Name = "matchQuit";
};

struct MatchFinishedEvent : BaseMatchEvent {
  static constexpr std::string_view Name = "matchFinished";
  Text MatchAction, MatchResult;
  float MatchKDA = 0;
  int MatchScore = 0, MatchFpsAvg = 0;

  static void Fields(auto&& field) {
    using T = MatchFinishedEvent;
    BaseMatchEvent::Fields(field);
    field(CamelCase<&T::MatchAction, &T::MatchResult, &T::MatchKDA, &T::MatchScore, &T::MatchFpsAvg>);
  }
};

struct MatchRewardEvent : TrackEventRequest {
  static constexpr std::string_view Name = "matchReward";
  Text MatchID, SkinsReceived;
  int CurrencyHardReceived = 0, CurrencySoftReceived = 0, ExperienceReceived = 0, UserXP = 0;

  static void Fields(auto&& field) {
    using T = MatchRewardEvent;
    TrackEventRequest::Fields(field);
    field(CamelCase<&T::MatchID, &T::SkinsReceived, &T::CurrencyHardReceived, &T::CurrencySoftReceived,
                    &T::ExperienceReceived, &T::UserXP>);
  }
};

struct CharacterCosmeticsEvent : TrackEventRequest {
  static constexpr std::string_view Name = "characterCosmetics";
  Text CharacterName, CharacterCosmeticFace, CharacterCosmeticHeadgear, CharacterCosmeticSkin, CharacterGender;

  static void Fields(auto&& field) {
    using T = CharacterCosmeticsEvent;
    TrackEventRequest::Fields(field);
    field(CamelCase<&T::CharacterName, &T::CharacterCosmeticFace, &T::CharacterCosmeticHeadgear,
                    &T::CharacterCosmeticSkin, &T::CharacterGender>);
  }
};

struct BaseItemEvent : TrackEventRequest {
  Text ItemID;
  int currencyHardSpent = 0, currencySoftSpent = 0;

  static void Fields(auto&& field) {
    using T = BaseItemEvent;
    TrackEventRequest::Fields(field);
    field(CamelCase<&T::ItemID, &T::currencyHardSpent, &T::currencySoftSpent>);
  }
};

struct ItemPurchaseEvent : BaseItemEvent {
  static constexpr std::string_view Name = "itemPurchase";
};
struct ItemUpgradeEvent : BaseItemEvent {
  static constexpr std::string_view Name = "itemUpgrade";
};
struct LevelUpEvent : TrackEventRequest {
  static constexpr std::string_view Name = "levelUp";
};

struct OptionsEvent : TrackEventRequest {
  static constexpr std::string_view Name = "options";
  Text OptionName, OptionSwitch;

  static void Fields(auto&& field) {
    using T = OptionsEvent;
    TrackEventRequest::Fields(field);
    field(CamelCase<&T::OptionName, &T::OptionSwitch>);
  }
};

struct ErrorEvent : TrackEventRequest {
  static constexpr std::string_view Name = "error";
  Text ErrorMessage;

  static void Fields(auto&& field) {
    using T = ErrorEvent;
    TrackEventRequest::Fields(field);
    field(CamelCase<&T::ErrorMessage>);
  }
};

struct SessionFirstInitEvent : TrackEventRequest {
  static constexpr std::string_view Name = "sessionFirstInit";
};

struct BaseSessionEvent : TrackEventRequest {
  int UserXP = 0, CurrencySoftCurrent = 0, CurrencyHardCurrent = 0;

  void ReadProfile();

  static void Fields(auto&& field) {
    using T = BaseSessionEvent;
    TrackEventRequest::Fields(field);
    field(CamelCase<&T::UserXP, &T::CurrencySoftCurrent, &T::CurrencyHardCurrent>);
  }
};

struct SessionInitEvent : BaseSessionEvent {
  static constexpr std::string_view Name = "sessionInit";
};
struct SessionEndEvent : BaseSessionEvent {
  static constexpr std::string_view Name = "sessionEnd";
};

}  // namespace game
