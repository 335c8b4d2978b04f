/*
 * Looks up and replaces the parts of a character's appearance through one table of member
 * pointers, which also sets the order in which they are packed into bytes and read back.
 */
#include "game/meta/PlayerAppearance.h"

#include "game/meta/server/Request.h"

namespace game {
namespace {

// Indexed by BodyPart, so the order must match that enum. Reordering also changes the bytes that
// Write and Restore exchange.
constexpr std::string PlayerAppearance::*Parts[] = {&PlayerAppearance::HelmetId, &PlayerAppearance::HeadId,
                                                    &PlayerAppearance::BodyId};

}  // namespace

const std::string& PlayerAppearance::Part(BodyPart part) const { return this->*Parts[static_cast<int>(part)]; }

PlayerAppearance PlayerAppearance::WithPart(BodyPart part, std::string id) const {
  PlayerAppearance changed = *this;
  changed.*Parts[static_cast<int>(part)] = std::move(id);
  return changed;
}

void PlayerAppearance::Write(ByteWriter& writer) const {
  for (const auto part : Parts) writer.Put(this->*part);
  // One signed byte, so that -1 for Unknown fits.
  writer.Put(static_cast<std::int8_t>(Type));
}

PlayerAppearance PlayerAppearance::Restore(ByteReader& reader) {
  PlayerAppearance appearance;
  for (const auto part : Parts) appearance.*part = reader.Get<std::string>();
  appearance.Type = BodyType{reader.Get<std::int8_t>()};
  // A number that no body type has, such as 7, makes the reader refuse. The appearance is returned
  // all the same, so callers must ask the reader.
  if (EnumName(appearance.Type).empty()) reader.Refuse();
  if (appearance.Type == BodyType::Unknown) appearance.Type = BodyType::HumanMale;  // nobody is without a body
  return appearance;
}

void PlayerAppearance::SendToServer() const {
  ClientServerController::Request().Command(ClientServerCommands::player_set_skin, WriteJson(*this));
}

}  // namespace game
