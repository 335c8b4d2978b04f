#include <vector>

#include "engine/core/Engine.h"
#include "engine/render/Effects.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Turns its object, and so the pictures of sun rays below it. Animation clips fade the rays by m_alpha.
class SunRaysController final : public Component {
 public:
  void OnStart() override { m_rays = Object().FindAllInChildren<SpriteRenderer>(Which::All); }

  void OnLateFrame() override {  // after clips have set m_alpha
    if (m_alpha != m_currentAlpha) SetAlpha(m_alpha);
    Object().SetLocalRotation(Object().LocalRotation() *
                              FromEuler(m_rotateAmount * m_rotateSpeed * Clock::FrameTime()));
  }

  void SetAlpha(float alpha) {
    for (const Ref<SpriteRenderer>& ray : m_rays) ray->color.a = alpha;
    m_currentAlpha = alpha;
  }

  static void Fields(auto&& field) {
    using T = SunRaysController;
    field(Names<&T::m_rotateAmount, &T::m_rotateSpeed, &T::m_alpha>);
  }

 private:
  Vec3 m_rotateAmount{0};  // degrees a second, at a speed of 1
  float m_rotateSpeed = 1, m_alpha = 1, m_currentAlpha = -1;
  std::vector<Ref<SpriteRenderer>> m_rays;
};
const Registered<SunRaysController> registered;

}  // namespace
}  // namespace game
