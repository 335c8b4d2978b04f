#include "game/lobby/interaction/Interaction.h"

namespace game {
namespace {

// Takes an entry with all below it off the front.
Interaction TakeEntry(std::span<const InteractionData>& stored) {
  const InteractionData& data = stored.front();
  stored = stored.subspan(1);
  Interaction entry{.Name = data.Name,
                    .Icon = data.Icon,
                    .InteractionType = data.Type,
                    .NestedInteractions = {},
                    .Page = data.Page,
                    .Emotion = data.Emotion};
  for (int i = 0; i < data.ChildCount && !stored.empty(); ++i) entry.NestedInteractions.push_back(TakeEntry(stored));
  return entry;
}

}  // namespace

Interaction Interaction::Back() { return {.Name = "", .InteractionType = Type::Back}; }

Interaction Rebuilt(std::span<const InteractionData> stored) {
  return stored.empty() ? Interaction() : TakeEntry(stored);
}

}  // namespace game
