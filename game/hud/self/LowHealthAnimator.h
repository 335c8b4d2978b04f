#pragma once
#include <vector>

#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace engine {
class Text;
}

namespace game {

// A warning while the player has little health left: rings go out from the heart, and the health's number beats in red.
class LowHealthAnimator final : public Component {
 public:
  void SetActive(bool active);

  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = LowHealthAnimator;
    field(Names<&T::m_images, &T::m_defaultAnimationSpeed, &T::m_maximumScale, &T::m_imageScaleDifference,
                &T::m_speedCurve, &T::m_currentHpText, &T::m_defaultTextColor, &T::m_lowHealthTextColor,
                &T::m_textScaleMultiplier, &T::m_aidKitImage, &T::m_rotationSpeed>);
  }

 private:
  std::vector<Ref<Image>> m_images;  // the rings
  float m_defaultAnimationSpeed = 1, m_maximumScale = 2, m_imageScaleDifference = 0.5f;
  Curve m_speedCurve;  // how fast the rings grow, and how large the health's number is, during one beat
  Ref<Text> m_currentHpText;
  Color m_defaultTextColor, m_lowHealthTextColor;
  float m_textScaleMultiplier = 0.2f;
  Ref<SceneObject> m_aidKitImage;
  float m_rotationSpeed = 60;  // degrees a second
  float m_time = 0;
};

}  // namespace game
