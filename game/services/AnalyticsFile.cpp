#include "game/services/AnalyticsFile.h"

#include <filesystem>
#include <fstream>

#include "engine/assets/Json.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"

namespace game {
namespace {

constexpr std::uintmax_t MostBytes = 1 << 20;

}  // namespace

void AnalyticsFile::Start(std::string_view userId, std::string_view clientVersion) {
  m_userId = userId;
  m_clientVersion = clientVersion;
}

void AnalyticsFile::Record(std::string_view event, std::string_view parameters) {
  const std::filesystem::path path = Folders::Data() / FileName;
  std::error_code missing;
  const std::uintmax_t size = std::filesystem::file_size(path, missing);
  const bool isFull = !missing && size > MostBytes;
  std::ofstream file(path, isFull ? std::ios::trunc : std::ios::app);
  const Json line{{"event", event},
                  {"time", static_cast<std::int64_t>(Clock::Utc())},
                  {"user", m_userId},
                  {"version", m_clientVersion},
                  {"parameters", ParseJson(parameters).value_or(Json::object())}};
  file << line.dump() << '\n';
}

}  // namespace game
