#include "game/lobby/interaction/Interaction.h"

namespace game {
namespace {

void Append(const Interaction& entry, std::vector<InteractionData>& to) {
  to.push_back({.ChildCount = static_cast<int>(entry.NestedInteractions.size()),
                .FirstChildIndex = static_cast<int>(to.size()) + 1,
                .Name = entry.Name,
                .Icon = entry.Icon,
                .Type = entry.InteractionType,
                .Page = entry.Page,
                .Emotion = entry.Emotion});
  for (const Interaction& child : entry.NestedInteractions) Append(child, to);
}

// Takes the first entry off the list, with all entries below it.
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

void Print(const Interaction& entry, std::size_t depth, std::string& to) {
  to += std::string(depth, ' ') + entry.Name + "\n";
  for (const Interaction& child : entry.NestedInteractions) Print(child, depth + 1, to);
}

}  // namespace

Interaction Interaction::Back() { return {.Name = "", .InteractionType = Type::Back}; }

bool Interaction::IsDifferentFrom(const Interaction& other) const {
  return Name != other.Name || Icon != other.Icon || InteractionType != other.InteractionType || Page != other.Page ||
         Emotion != other.Emotion || NestedInteractions.size() != other.NestedInteractions.size();
}

bool Interaction::Modify(Interaction other) {
  const bool isDifferent = IsDifferentFrom(other);
  *this = std::move(other);
  return isDifferent;
}

std::string Interaction::ToString() const {
  std::string text;
  Print(*this, 0, text);
  return text;
}

std::vector<InteractionData> Flattened(const Interaction& root) {
  std::vector<InteractionData> stored;
  Append(root, stored);
  return stored;
}

Interaction Rebuilt(std::span<const InteractionData> stored) {
  return stored.empty() ? Interaction() : TakeEntry(stored);
}

}  // namespace game
