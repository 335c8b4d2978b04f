#pragma once
#include <string>
#include "engine/assets/Record.h"
#include "engine/core/Bytes.h"
#include "game/foundation/Game.h"

namespace game {

enum class BodyPart { Helmet, Head, Body };
enum class BodyType : int { Unknown = -1, HumanMale = 0, HumanFemale = 1 };

// How a character looks. A plain value; ids are those of the designers.
struct PlayerAppearance {
  std::string HelmetId, HeadId, BodyId;
  BodyType Type = BodyType::Unknown;

  const std::string& Part(BodyPart) const;
  PlayerAppearance WithPart(BodyPart, std::string id) const;
  bool operator==(const PlayerAppearance&) const = default;

  void Write(ByteWriter&) const;
  // After an unknown body type the reader's Ok() is false.
  static PlayerAppearance Restore(ByteReader&);
  void SendToServer() const;  // the answer is the next profile

  static void Fields(auto&& field) {
    using T = PlayerAppearance;
    field("shm", &T::HelmetId);
    field("sh", &T::HeadId);
    field("sb", &T::BodyId);
    field("st", &T::Type);
  }
};

}  // namespace game
