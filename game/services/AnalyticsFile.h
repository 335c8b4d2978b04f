#pragma once
#include <string>
#include <string_view>

#include "game/foundation/Game.h"

namespace game {

// Takes the events in place of a publisher's analytics service: "analytics.jsonl" in the data folder, one event a line.
// Begins anew when it is full.
class AnalyticsFile {
 public:
  static constexpr std::string_view FileName = "analytics.jsonl";

  void Start(std::string_view userId, std::string_view clientVersion);  // call it again for another user
  const std::string& UserId() const { return m_userId; }                // "" before Start
  void Record(std::string_view event, std::string_view parameters);     // parameters: a JSON object

 private:
  std::string m_userId, m_clientVersion;
};

}  // namespace game
