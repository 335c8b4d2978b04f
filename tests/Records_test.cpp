// What is sent and saved: its names, and what comes of wrong ones.
#include <set>

#include "engine/assets/Json.h"
#include "game/battle/BattleFinishedData.h"
#include "game/bots/TestBots.h"
#include "game/data/settings/SettingsModel.h"
#include "game/hud/layout/ElementDataCollection.h"
#include "game/meta/PlayerAppearance.h"
#include "game/meta/server/Pushed.h"
#include "game/meta/server/ServerStatus.h"
#include "game/player/records/LocalPlayerData.h"
#include "game/presentation/outline/OutlineStateData.h"
#include "game/screens/TestLobby.h"
#include "game/session/match/MatchRecords.h"

namespace game {
namespace {

Json Sample(const TypeInfo& type, std::size_t items = 2) {
  using Kind = TypeInfo::Kind;
  Json record = Json::object();
  switch (type.kind) {
    case Kind::Record:
      for (const TypeInfo::Member& member : type.members) record[member.name] = Sample(*member.type, items);
      return record;
    case Kind::List: return Json(items, Sample(*type.item, items));
    case Kind::Map: return {{"1", Sample(*type.item, items)}};
    case Kind::Optional: return Sample(*type.item, items);
    case Kind::Bool: return true;
    case Kind::Text: return "x";
    default: return 1;
  }
}

void ForEachValue(Json& json, const std::function<void(Json&)>& visit) {
  visit(json);
  if (!json.is_structured()) return;
  for (auto& part : json.items()) {
    ForEachValue(part.value(), visit);
    if (json.is_array()) return;  // the others are alike
  }
}

// A renamed member would change what others read, or what players have stored: then its name is spelled out beside it.
TEST(Records, KeepTheirNames) {
  std::map<std::string, const TypeInfo*> records = {
      {"battle_result", &TypeOf<BattleResultMetaServer>()},
      {"battle_room_info", &TypeOf<BattleRoomInfo>()},
      {"photon_error", &TypeOf<PhotonError>()},
      {"player_set_skin", &TypeOf<PlayerAppearance>()},
      {"player_set_wpnbuy", &TypeOf<CS_ProgressBuyModel>()},
      {"status page", &TypeOf<ServerStatus>()},
      {"saved bots", &TypeOf<BotsSettingsData>()},
      {"saved controls", &TypeOf<ElementDataCollection>()},
      {"saved outlines", &TypeOf<SRDebuggerProxyData>()},
      {"saved settings", &TypeOf<SettingsData>()},
      {"saved snapshot", &TypeOf<LocalPlayerSnapshot>()},
  };
  for (const auto& [name, push] : ServerHandlers::Handlers())
    if (push.record) records[name] = &push.record();
  std::set<std::string> now, before;
  for (const auto& [name, type] : records) now.insert(name + " " + Sample(*type, 1).dump());
  std::istringstream file(ReadFile("tests/records.txt").value_or(""));
  for (std::string line; std::getline(file, line);) before.insert(line);
  for (const std::string& line : now) EXPECT_TRUE(before.contains(line)) << "is missing in tests/records.txt: " << line;
  for (const std::string& line : before) EXPECT_TRUE(now.contains(line)) << "players and servers still say: " << line;
}

struct Pushes : LobbyTest {};

TEST_F(Pushes, WrongOnesEndNoGame) {
  const Json wrong[] = {"?", -1, 2'000'000'000, Json::array(), Json()};
  std::set<const TypeInfo*> done;
  for (const auto& [name, push] : ServerHandlers::Handlers()) {
    if (!push.record || !done.insert(&push.record()).second) continue;
    Json sample = Sample(push.record());
    ForEachValue(sample, [&](Json& value) {
      const Json right = value;
      for (const Json& each : wrong) {
        value = each;
        ServerHandlers::OnEvent(name, sample.dump());
        value = right;
      }
      scene.Frames();
    });
  }
  scene.Run(2);
  std::istringstream log(scene.Log());
  for (std::string line; std::getline(log, line);) EXPECT_FALSE(line.starts_with("Exception")) << line;
}

}  // namespace
}  // namespace game
