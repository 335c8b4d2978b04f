#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/input/IConfigurableElement.h"

namespace game {

class ConfigurableElement;

// Raised on the broadcaster.
struct ButtonsConfigurationChanged {};
struct ControllSettingsOpened {  // or closed
  const bool& isShown;
};

// Where the player has put the controls of a battle, as the settings keep it.
struct ElementDataCollection {
  struct ElementData {
    std::string Id;
    float Scale = 0;
    Vec2 AnchoredPosition{0};
  };
  std::vector<ElementData> m_Elements;

  static ElementDataCollection Of(std::span<const Ref<ConfigurableElement>> elements);
  static ElementDataCollection Stored();  // damaged: the one that every player begins with
  std::string ToJson() const;
  void ApplyTo(std::span<const Ref<ConfigurableElement>> elements) const;  // others stay where they are

  static void Fields(auto&& field) { field("m_Elements", &ElementDataCollection::m_Elements); }
};

// Beside a control that the player may move and resize, in the battle and in the editor.
class ConfigurableElement final : public Component, public IConfigurableElement {
 public:
  const std::string& Id() const { return m_id; }
  Vec2 AnchoredPosition() const override;
  Vec2 DefaulfAncoredPosition() const override { return m_defaulfAncoredPosition.value_or(AnchoredPosition()); }
  float Scale() const { return m_scale; }
  void SetScale(float scale);  // of the template's size
  void Restore(const ElementDataCollection::ElementData& data);

  static void Fields(auto&& field) { field(Names<&ConfigurableElement::m_id>); }

 private:
  std::string m_id;
  float m_scale = 1;
  std::optional<Vec2> m_referencedSize, m_defaulfAncoredPosition;
};

}  // namespace game
