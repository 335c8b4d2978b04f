// Everything that the meta server can push, with each field wrong in turn.
#include <set>

#include "engine/assets/Json.h"
#include "game/meta/server/Pushed.h"
#include "game/screens/TestLobby.h"

namespace game {
namespace {

Json Sample(const TypeInfo& type) {
  using Kind = TypeInfo::Kind;
  Json record = Json::object();
  switch (type.kind) {
    case Kind::Record:
      for (const TypeInfo::Member& member : type.members) record[member.name] = Sample(*member.type);
      return record;
    case Kind::List: return {Sample(*type.item), Sample(*type.item)};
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
    if (json.is_array()) return;  // the others are alike
  }
}

struct Pushes : LobbyTest {};

TEST_F(Pushes, WrongOnesEndNoGame) {
  const Json wrong[] = {"?", -1, 2'000'000'000, Json::array(), Json()};
  std::set<const TypeInfo*> done;
  for (const auto& [name, push] : OnPush::All()) {
    if (!push.record || !done.insert(&push.record()).second) continue;
    Json sample = Sample(push.record());
    ForEachValue(sample, [&](Json& value) {
      const Json right = value;
      for (const Json& each : wrong) {
        value = each;
        OnPush::Handle(name, sample.dump());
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
