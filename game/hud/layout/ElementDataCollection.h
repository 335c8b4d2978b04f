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

// Both events are raised on the broadcaster.
struct ButtonsConfigurationChanged {};
struct ControllSettingsOpened {  // the editor of controls has opened or closed
  const bool& isShown;
};

// Where the player has put the controls of a battle, in the form in which the settings store it.
struct ElementDataCollection {
  struct ElementData {
    std::string Id;
    float Scale = 0;
    Vec2 AnchoredPosition{0};
  };
  std::vector<ElementData> m_Elements;

  static ElementDataCollection Of(std::span<const Ref<ConfigurableElement>> elements);
  static ElementDataCollection Stored();  // if the stored layout is damaged: the one that new players have
  std::string ToJson() const;
  void ApplyTo(std::span<const Ref<ConfigurableElement>> elements) const;  // elements without data stay where they are

  static void Fields(auto&& field) { field("m_Elements", &ElementDataCollection::m_Elements); }
};

// On each control that players may move and resize, in the battle and in the editor.
class ConfigurableElement final : public Component, public IConfigurableElement {
 public:
  const std::string& Id() const { return m_id; }
  Vec2 AnchoredPosition() const override;
  Vec2 DefaulfAncoredPosition() const override { return m_defaulfAncoredPosition.value_or(AnchoredPosition()); }
  float Scale() const { return m_scale; }
  void SetScale(float scale);  // 1: as large as in the template
  void Restore(const ElementDataCollection::ElementData& data);

  static void Fields(auto&& field) { field(Names<&ConfigurableElement::m_id>); }

 private:
  std::string m_id;
  float m_scale = 1;
  std::optional<Vec2> m_referencedSize, m_defaulfAncoredPosition;
};

}  // namespace game
