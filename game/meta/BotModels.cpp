#include "game/meta/BotModels.h"

#include <type_traits>

namespace game {

// It travels as the plain row of its fields.
void BotConfigModel::Serialize(ByteWriter& writer) const {
  Fields([&]<Spelling s, auto... members>(NameList<s, members...>) { (writer.Put(this->*members), ...); });
}

BotConfigModel BotConfigModel::Deserialize(ByteReader& reader) {
  BotConfigModel config;
  const auto read = [&](auto& value) { value = reader.Get<std::remove_cvref_t<decltype(value)>>(); };
  Fields([&]<Spelling s, auto... members>(NameList<s, members...>) { (read(config.*members), ...); });
  return config;
}

}  // namespace game
