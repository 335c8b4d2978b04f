#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

// Lets a part of the gun glow after many shots.
class WeaponHeatEffect final : public BaseGameObject {
 public:
  void OnCreate() override {
    Object().Find<WeaponController>()->Shooted += By(this, [this] {
      m_targetAlpha = std::min(m_targetAlpha + alphaPerShot, 1.0f);
      m_cooldownTime = Clock::Now() + cooldownTimeout;
    });
  }

  void OnEnable() override {
    m_currentAlpha = m_targetAlpha = 0;
    Show();
  }

  void OnFrame() override {
    const float time = Clock::FrameTime(), before = m_currentAlpha;
    m_currentAlpha = MoveTowards(m_currentAlpha, m_targetAlpha, time);
    if (Clock::Now() > m_cooldownTime) m_targetAlpha = std::max(0.0f, m_targetAlpha - cooldownSpeed * 60 * time);
    if (m_currentAlpha != before) Show();
  }

  static void Fields(auto&& field) {
    using T = WeaponHeatEffect;
    field(Names<&T::heatColor, &T::targetRenderer, &T::alphaPerShot, &T::cooldownTimeout, &T::cooldownSpeed,
                &T::alphaCurve>);
  }

 private:
  void Show() {
    const Color color{heatColor.r, heatColor.g, heatColor.b, alphaCurve.At(m_currentAlpha)};
    targetRenderer->FirstMaterial()->Set("_Color", color);
    targetRenderer->Enable(color.a > 0);
  }

  Color heatColor;
  Ref<Renderer> targetRenderer;
  float alphaPerShot = 0.025f;
  float cooldownTimeout = 1;    // seconds from the last shot until the part begins to cool
  float cooldownSpeed = 0.05f;  // how much alpha is lost in a sixtieth of a second
  Curve alphaCurve;             // how strongly the part glows, by its heat

  float m_currentAlpha = 0;  // the heat that is shown, 0 to 1; it follows m_targetAlpha
  float m_targetAlpha = 0;   // the heat after the latest shots, 0 to 1
  double m_cooldownTime = 0;
};

const Registered<WeaponHeatEffect> registered;

}  // namespace
}  // namespace game
