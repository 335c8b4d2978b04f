#include "game/hud/weapons/AmmoInfo.h"

#include <algorithm>
#include <string>

#include "engine/core/Engine.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"

namespace game {

void AbstractAmmoInfo::SetValues(int clip, int /*clipSize*/, int rest) {
  m_currentAmmo->text = std::to_string(clip);
  m_restAmmo->text = rest < 0 ? "" : std::to_string(rest);
}

void AmmoInfo::SetValues(int clip, int clipSize, int rest) {
  m_clip = clip;
  m_clipSize = clipSize;
  m_rest = rest;
  if (m_reloadSeconds == 0) Draw();
}

void AmmoInfo::Draw() {
  AbstractAmmoInfo::SetValues(m_clip, m_clipSize, m_rest);
  m_ammoBar->SetFillAmount(m_clipSize > 0 ? static_cast<float>(m_clip) / static_cast<float>(m_clipSize) : 0);
}

void AmmoInfo::AnimateReloading(float seconds) {
  m_reloadSeconds = std::max(seconds, 0.01f);
  m_ammoBar->SetFillAmount(0);
}

void AmmoInfo::StopReloadingAnimation() {
  m_reloadSeconds = 0;
  Draw();
}

void AmmoInfo::OnFrame() {
  if (m_reloadSeconds == 0) return;
  m_ammoBar->SetFillAmount(m_ammoBar->FillAmount() + Clock::FrameTime() / m_reloadSeconds);
  if (m_ammoBar->FillAmount() >= 1) StopReloadingAnimation();
}

void CircleMenuAmmoInfo::SetIconImage(Ref<Texture> texture) { m_iconImage->texture = texture; }
void CircleMenuAmmoInfo::AnimateReloading(float) { m_rotator->SetActive(true); }
void CircleMenuAmmoInfo::StopReloadingAnimation() { m_rotator->SetActive(false); }

static const Registered<AmmoInfo> registered;
static const Registered<CircleMenuAmmoInfo> registeredOfCircle;

}  // namespace game
