#include "game/meta/BotModels.h"

#include <type_traits>

namespace game {
namespace {

// A record is sent as its members, one after the other.
void WriteAll(ByteWriter& writer, const auto& record) {
  std::apply([&](const auto&... member) { (writer.Put(member), ...); }, reflection::Members(record));
}
template <class T> T ReadAll(ByteReader& reader) {
  T record;
  const auto read = [&]<class Member>(Member& member) { member = reader.Get<Member>(); };
  std::apply([&](auto&... member) { (read(member), ...); }, reflection::Members(record));
  return record;
}

}  // namespace

void BotConfigModel::Serialize(ByteWriter& writer) const { WriteAll(writer, *this); }
BotConfigModel BotConfigModel::Deserialize(ByteReader& reader) { return ReadAll<BotConfigModel>(reader); }

void CS_BotDynamicInfo::Serialize(ByteWriter& writer) const { WriteAll(writer, *this); }
CS_BotDynamicInfo CS_BotDynamicInfo::Deserialize(ByteReader& reader) { return ReadAll<CS_BotDynamicInfo>(reader); }

}  // namespace game
