#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/Event.h"
#include "game/services/AnalyticsEvents.h"

namespace game {

// Sends events about what players do.
//   if (auto levelUp = StatisticSystem::CreateEvent<LevelUpEvent>()) StatisticSystem::SendEvent(*levelUp);
class StatisticSystem {
 public:
  // None before Setup and after Uninit: no events are made then.
  template <class T> static std::optional<T> CreateEvent() {
    T event;
    return Stamp(event) ? std::optional(std::move(event)) : std::nullopt;
  }
  using Parameters = std::map<std::string, std::string>;
  // Sends the event, or keeps it until the service has started.
  template <class T> static void SendEvent(T event, Parameters extraParams = {}) {
    Send({.name = T::Name, .parameters = [event, extraParams]() mutable {
            event.ReadProfile();
            return Add(extraParams, T::GetBody(event));
          }});
  }

  static void AppStart();
  static void Setup();
  static void InitWithUserId(std::string_view playerId);
  static void Uninit();
  static bool Inited();
  static bool IsFirstSession();
  static Event<>& InitDone();

 private:
  friend class Statistics;
  struct Message {
    std::string_view name;
    std::function<std::string()> parameters;  // returns JSON; called when the event is sent
  };

  static bool Stamp(TrackEventRequest& event);  // false before Setup and after Uninit
  static std::string Add(const Parameters& extra, std::string json);
  static void Send(Message message);
};

}  // namespace game
