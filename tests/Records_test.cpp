// The names in all that is sent and saved, and what wrong pushes do to the game.
#include <regex>
#include <set>

#include "engine/assets/Json.h"
#include "engine/testing/Stored.h"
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

using Kind = TypeInfo::Kind;

Json Sample(const TypeInfo& type) {
  Json record = Json::object();
  switch (type.kind) {
    case Kind::Record:
      for (const TypeInfo::Member& member : type.members) record[member.name] = Sample(*member.type);
      return record;
    case Kind::List: return Json(2, Sample(*type.item));
    case Kind::Map: return {{"1", Sample(*type.item)}};
    case Kind::Optional: return Sample(*type.item);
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
    if (json.is_array()) return;  // the others in the list are alike
  }
}

// What a member holds. "[Price]" is a list of records called Price, which have a line of their own.
std::string WhatItHolds(const TypeInfo& type) {
  switch (type.kind) {
    case Kind::Record: return type.name;
    case Kind::List: return "[" + WhatItHolds(*type.item) + "]";
    case Kind::Map: return "{" + WhatItHolds(*type.item) + "}";
    case Kind::Optional: return WhatItHolds(*type.item);
    default: return Sample(type).dump();
  }
}

// Adds a line for the record, and for each record in it: "Price we=1 e=1 s=1 h=1".
void AddLines(const TypeInfo& type, std::map<const TypeInfo*, std::string>& lines) {
  if (type.item) AddLines(*type.item, lines);
  if (type.kind != Kind::Record || lines.contains(&type)) return;
  std::string& line = lines[&type] = type.name;
  for (const TypeInfo::Member& member : type.members) {
    line += " " + member.name + "=" + WhatItHolds(*member.type);
    AddLines(*member.type, lines);
  }
}

// A renamed member would change what others read, or what players have stored: spell its old name out beside it.
TEST(Records, KeepTheirNames) {
  std::map<std::string, const TypeInfo*> said = {
      {"battle_result", &TypeOf<BattleResultMetaServer>()},
      {"battle_room_info", &TypeOf<BattleRoomInfo>()},
      {"photon_error", &TypeOf<PhotonError>()},
      {"player_set_skin", &TypeOf<PlayerAppearance>()},
      {"player_set_wpnbuy", &TypeOf<CS_ProgressBuyModel>()},
      {"status-page", &TypeOf<ServerStatus>()},
      {"saved-bots", &TypeOf<BotsSettingsData>()},
      {"saved-controls", &TypeOf<ElementDataCollection>()},
      {"saved-outlines", &TypeOf<SRDebuggerProxyData>()},
      {"saved-settings", &TypeOf<SettingsData>()},
      {"saved-snapshot", &TypeOf<LocalPlayerSnapshot>()},
  };
  for (const auto& [name, push] : ServerHandlers::Handlers())
    if (push.record) said[name] = &push.record();
  std::map<const TypeInfo*, std::string> records;
  std::set<std::string> lines;
  for (const auto& [name, type] : said) AddLines(*type, records), lines.insert(name + " " + type->name);
  for (const auto& [type, line] : records) lines.insert(line);
  std::string now;
  for (const std::string& line : lines) now += line + "\n";
  const auto byMember = [](const std::string& text) { return std::regex_replace(text, std::regex(" "), "\n  "); };
  engine::ExpectStored(
      "tests/records.txt", [&] { return now; },
      [&](const std::string& before) {
        engine::ExpectSameStory(byMember(before), byMember(now));
        EXPECT_FALSE(HasFailure())
            << "Players and servers still say what is no longer there: a renamed member spells it out";
      });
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
