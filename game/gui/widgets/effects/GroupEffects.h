#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace engine {
class Material;
}

namespace game {

// While enabled, a colour over all its graphics.
class UIGroupColor : public Component {
 public:
  void OnEnable() override { Paint(m_overlayColor); }
  void OnDisable() override { Paint({}); }
  void OnDestroy() override;
  static void Fields(auto&& field) { field(Names<&UIGroupColor::m_targetGraphics, &UIGroupColor::m_overlayColor>); }

 private:
  void Paint(const Color&);

  std::vector<Ref<engine::Graphic>> m_targetGraphics;
  std::vector<Ref<engine::Material>> m_materials;  // of their own, from the first use on
  Color m_overlayColor;
};

// Fades all that is below it, across the whole screen.
class GlobalFadeUI : public Component {
 public:
  void OnStart() override;
  void OnDestroy() override;
  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&GlobalFadeUI::m_ratio>); }

 private:
  Ref<engine::Material> m_material;
  float m_ratio = 1, m_lastRatio = 0;
};

}  // namespace game
