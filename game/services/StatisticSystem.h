#pragma once
#include <optional>
#include <string_view>
#include "engine/core/Event.h"
#include "game/services/AnalyticsEvents.h"

namespace game {

// What the makers of the game learn from it.
//   if (auto levelUp = StatisticSystem::CreateEvent<LevelUpEvent>()) StatisticSystem::SendEvent(*levelUp);
struct StatisticSystem {
  template <class T> static std::optional<T> CreateEvent();  // none: too early, or too late
  static void SendEvent(const TrackEventRequest&);           // kept until the service has started

  static void AppStart();
  static void Setup();
  static void InitWithUserId(std::string_view playerId);
  static void Uninit();
  static bool Inited();
  static bool IsFirstSession();
  static double SessionStarTime();  // unix seconds
  static Event<>& InitDone();
};

}  // namespace game
