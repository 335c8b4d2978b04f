#include "game/meta/BotModels.h"

#include <type_traits>

namespace game {
namespace {

// Both travel as the plain row of their fields.
void WriteAll(ByteWriter& writer, const auto& record) {
  record.Fields([&]<Spelling s, auto... members>(NameList<s, members...>) { (writer.Put(record.*members), ...); });
}
template <class T> T ReadAll(ByteReader& reader) {
  T record;
  const auto read = [&](auto& value) { value = reader.Get<std::remove_cvref_t<decltype(value)>>(); };
  T::Fields([&]<Spelling s, auto... members>(NameList<s, members...>) { (read(record.*members), ...); });
  return record;
}

}  // namespace

void BotConfigModel::Serialize(ByteWriter& writer) const { WriteAll(writer, *this); }
BotConfigModel BotConfigModel::Deserialize(ByteReader& reader) { return ReadAll<BotConfigModel>(reader); }

void CS_BotDynamicInfo::Serialize(ByteWriter& writer) const { WriteAll(writer, *this); }
CS_BotDynamicInfo CS_BotDynamicInfo::Deserialize(ByteReader& reader) { return ReadAll<CS_BotDynamicInfo>(reader); }

}  // namespace game
