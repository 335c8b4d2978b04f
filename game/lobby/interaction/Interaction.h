#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"
#include "game/gui/widgets/PageType.h"

namespace engine {
struct Sprite;
}

namespace game {

enum class EmotionType : std::int16_t { None, Wave, Fuck };  // sent to the room

// What one can do with something in the lobby. A tree: an entry opens a page, plays an emote, or holds more entries.
struct Interaction {
  enum class Type { Back = -1, NestedInteractions, OpenPage, Emote };

  std::string Name = "interaction";
  Ref<Sprite> Icon;
  Type InteractionType = Type::NestedInteractions;
  std::vector<Interaction> NestedInteractions;
  PageType Page = PageType::None;
  EmotionType Emotion = EmotionType::None;

  static Interaction Back();                             // leads out of a nested list
  bool IsDifferentFrom(const Interaction& other) const;  // of nested entries only the number counts
  bool Modify(Interaction other);                        // becomes the other; false: it was like that before
  std::string ToString() const;                          // a line for each entry, indented
};

// An entry as documents store it, in a flat list: its children follow it, each followed by its own children.
struct InteractionData {
  int ChildCount = 0, FirstChildIndex = 1;
  std::string Name;
  Ref<Sprite> Icon;
  Interaction::Type Type = Interaction::Type::NestedInteractions;
  PageType Page = PageType::None;
  EmotionType Emotion = EmotionType::None;
};
std::vector<InteractionData> Flattened(const Interaction& root);
Interaction Rebuilt(std::span<const InteractionData> stored);  // nothing stored: an entry without children

}  // namespace game
