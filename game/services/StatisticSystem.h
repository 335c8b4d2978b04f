#pragma once
#include <optional>
#include <string_view>
#include <utility>
#include "engine/core/Event.h"
#include "game/services/AnalyticsEvents.h"

namespace game {

// What the makers of the game learn from it.
//   if (auto levelUp = StatisticSystem::CreateEvent<LevelUpEvent>()) StatisticSystem::SendEvent(*levelUp);
class StatisticSystem {
 public:
  // None: too early, or too late.
  template <class T> static std::optional<T> CreateEvent() {
    T event;
    return Stamp(event) ? std::optional(std::move(event)) : std::nullopt;
  }
  static void SendEvent(const TrackEventRequest&);           // kept until the service has started

  static void AppStart();
  static void Setup();
  static void InitWithUserId(std::string_view playerId);
  static void Uninit();
  static bool Inited();
  static bool IsFirstSession();
  static double SessionStarTime();  // unix seconds
  static Event<>& InitDone();

 private:
  static bool Stamp(TrackEventRequest&);  // with what all events carry; false: nobody listens
};

}  // namespace game
