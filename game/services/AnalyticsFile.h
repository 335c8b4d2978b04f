#pragma once
#include "game/services/IAnalyticsService.h"

namespace game {

// Keeps the events on this machine: "analytics.jsonl" in the data folder, one event a line. Begins anew when it is full.
class AnalyticsFile final : public IAnalyticsService {
 public:
  static constexpr std::string_view FileName = "analytics.jsonl";

  void Start(std::string_view userId, std::string_view clientVersion) override;
  const std::string& UserId() const override { return m_userId; }
  void Record(std::string_view event, std::string_view parameters) override;

 private:
  std::string m_userId, m_clientVersion;
};

}  // namespace game
