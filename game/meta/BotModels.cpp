#include "game/meta/BotModels.h"

#include <type_traits>

namespace game {
namespace {

// Both travel as the plain row of their fields.
void WriteAll(ByteWriter& writer, const auto& record) {
  record.Fields([&](std::string_view, auto member) { writer.Put(record.*member); });
}
template <class T> T ReadAll(ByteReader& reader) {
  T record;
  T::Fields([&](std::string_view, auto member) {
    auto& value = record.*member;
    value = reader.Get<std::remove_cvref_t<decltype(value)>>();
  });
  return record;
}

}  // namespace

void BotConfigModel::Serialize(ByteWriter& writer) const { WriteAll(writer, *this); }
BotConfigModel BotConfigModel::Deserialize(ByteReader& reader) { return ReadAll<BotConfigModel>(reader); }

void CS_BotDynamicInfo::Serialize(ByteWriter& writer) const { WriteAll(writer, *this); }
CS_BotDynamicInfo CS_BotDynamicInfo::Deserialize(ByteReader& reader) { return ReadAll<CS_BotDynamicInfo>(reader); }

}  // namespace game
