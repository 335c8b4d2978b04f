#pragma once
#include <string>
#include <string_view>

#include "game/foundation/Game.h"

namespace game {

// Who takes the events: a service of whoever publishes the game, or a file.
struct IAnalyticsService {
  virtual ~IAnalyticsService() = default;
  virtual void Start(std::string_view userId, std::string_view clientVersion) = 0;  // again for another user
  virtual const std::string& UserId() const = 0;                                    // "": not started
  virtual void Record(std::string_view event, std::string_view parameters) = 0;     // a JSON object
};

}  // namespace game
