#pragma once
#include <optional>

#include "engine/core/Scene.h"
#include "game/hud/layout/ControlsLayout.h"
#include "game/input/IConfigurableElement.h"

namespace game {

// Beside a control that the player may move and resize, in the battle and in the editor.
class ConfigurableElement final : public Component, public IConfigurableElement {
 public:
  const std::string& Id() const { return m_id; }
  Vec2 AnchoredPosition() const override;
  Vec2 DefaulfAncoredPosition() const override { return m_defaulfAncoredPosition.value_or(AnchoredPosition()); }
  float Scale() const { return m_scale; }
  void SetScale(float scale);  // of the template's size
  void Restore(const ControlsLayout::ElementData& data);

  static void Fields(auto&& field) { field(Names<&ConfigurableElement::m_id>); }

 private:
  std::string m_id;
  float m_scale = 1;
  std::optional<Vec2> m_referencedSize, m_defaulfAncoredPosition;
};

}  // namespace game
