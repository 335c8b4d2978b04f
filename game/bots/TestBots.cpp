#include "game/bots/TestBots.h"

#include "game/foundation/tools/PlayerPrefsWrapper.h"

namespace game {
namespace {

constexpr std::string_view Key = "c_SettingsTestBotsKey";

}  // namespace

BotsSettingsData BotsSettingsData::Load() {
  constexpr std::size_t Most = 4;
  BotsSettingsData bots;
  const std::string json = PlayerPrefsWrapper::GetString(Key, "");
  if (json.empty() || !ReadJson(json, bots)) return {};
  if (bots.data.size() > Most) bots.data.resize(Most);
  return bots;
}

void BotsSettingsData::Save() const {
  if (data.empty()) return PlayerPrefsWrapper::Delete(Key);
  PlayerPrefsWrapper::SetString(Key, WriteJson(*this));
}

}  // namespace game
