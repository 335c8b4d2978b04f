#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace game {

struct DamageEffectsContainer;

// Shows from where hits came: by arrows, and by a glow on that side of the screen, brighter with each hit of a burst.
class ArrowDamageController final : public Component {
 public:
  void Show(Ref<SceneObject> eye, Vec3 damagePoint);

  void OnStart() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = ArrowDamageController;
    field(Names<&T::m_preset, &T::m_accurateDamageArrow, &T::m_damageArrowTemplate, &T::m_conditionalArrows>);
  }

 private:
  void FitScreen();
  std::size_t SideOf(float angle) const;

  Ref<DamageEffectsContainer> m_preset;
  Ref<SceneObject> m_accurateDamageArrow, m_damageArrowTemplate;
  std::vector<Ref<Image>> m_conditionalArrows;  // the glows, clockwise from the one ahead
  int m_count = 0;                              // hits of this burst
  double m_burstUntil = 0;
};

}  // namespace game
