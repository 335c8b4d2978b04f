#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

class ConfigurableElement;

// Raised on the event bus.
struct LayoutChanged {};
struct LayoutEditorShown {  // or closed
  const bool& isShown;
};

// Where the player has put the controls of a battle, as the settings keep it.
struct ControlsLayout {
  struct ElementData {
    std::string Id;
    float Scale = 0;
    Vec2 AnchoredPosition{0};
  };
  std::vector<ElementData> m_Elements;

  static ControlsLayout Of(std::span<const Ref<ConfigurableElement>> elements);
  static ControlsLayout Stored();  // damaged: the one that every player begins with
  std::string ToJson() const;
  void ApplyTo(std::span<const Ref<ConfigurableElement>> elements) const;  // others stay where they are

  static void Fields(auto&& field) { field("m_Elements", &ControlsLayout::m_Elements); }
};

}  // namespace game
