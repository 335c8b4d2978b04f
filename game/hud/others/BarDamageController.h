#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Animator;
class Camera;
class Image;
class Text;
}  // namespace engine

namespace game {

class AnimatorStateEvent;

// A number that springs up beside somebody who was hit: how much health or armour the hit took.
class BarDamageController final : public Component {
 public:
  struct Hit {
    int damage = 0;
    bool isHead = false, isArmor = false;
  };
  void Show(const Hit& hit, Vec3 place, Ref<Camera> eye);
  Ref<Text> Number() const { return m_text; }

  void OnCreate() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = BarDamageController;
    field(Names<&T::m_text, &T::m_headColor, &T::m_bodyColor, &T::m_armorColor, &T::m_offset, &T::m_radius,
                &T::m_partsCullingCount, &T::m_numberPartsImages, &T::m_animator, &T::m_behaviour>);
  }

 private:
  void Place();

  Ref<Text> m_text;
  Color m_headColor{1, 0, 0, 1}, m_bodyColor, m_armorColor{1, 0.92f, 0.016f, 1};
  Vec2 m_offset{0};
  float m_radius = 10;
  int m_partsCullingCount = 2;
  std::vector<Ref<Image>> m_numberPartsImages;  // splinters around the number; some are left out each time
  Ref<Animator> m_animator;
  Ref<AnimatorStateEvent> m_behaviour;

  Vec3 m_place{0};
  Vec2 m_randomPoint{0};
  Ref<Camera> m_eye;
};

}  // namespace game
