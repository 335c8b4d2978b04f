#include "game/hud/self/LowHealthAnimator.h"

#include <cmath>

#include "engine/core/Engine.h"
#include "engine/ui/Text.h"

namespace game {

void LowHealthAnimator::SetActive(bool active) {
  m_currentHpText->color = active ? m_lowHealthTextColor : m_defaultTextColor;
  if (active == Object().IsSetActive()) return;
  Object().SetActive(active);
  m_currentHpText->Object().SetLocalScale(Vec3(1));
  m_time = 0;
  for (float scale = 0; const Ref<Image>& image : m_images) {
    image->Object().SetLocalScale(Vec3(scale));
    scale += m_imageScaleDifference;
  }
}

void LowHealthAnimator::OnFrame() {
  m_time += Clock::FrameTime();
  const float beat = m_speedCurve.At(std::fmod(m_time, m_speedCurve.Length()));
  m_currentHpText->Object().SetLocalScale(Vec3(1 + beat * m_textScaleMultiplier));
  m_aidKitImage->SetLocalRotation(AngleAxis(m_rotationSpeed * m_time, {0, 0, 1}));
  for (const Ref<Image>& image : m_images) {
    const float scale = image->Object().LocalScale().x + beat * m_defaultAnimationSpeed * Clock::FrameTime();
    image->Object().SetLocalScale(Vec3(scale > m_maximumScale ? 0 : scale));
    image->color.a = 1 - (scale - 1) / (m_maximumScale - 1);
  }
}

static const Registered<LowHealthAnimator> registered;

}  // namespace game
