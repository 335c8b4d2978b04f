#include "game/hud/self/AnimatedBar.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"

namespace game {

void HealthBarRadialEffect::Animate(float angle, float fill) {
  Object().SetLocalRotation(FromEuler({0, 0, (m_invert ? m_arc : -m_arc) * angle}));
  if (m_innerImage) m_innerImage->SetRotation({1, 0, 0, 0});
  if (m_mask) m_mask->SetFillAmount(fill - angle);
  m_progress = 0;
}

void HealthBarRadialEffect::OnFrame() {
  if (m_progress >= 1) return;
  m_progress = std::min(m_progress + Clock::FrameTime() * m_speed, 1.0f);
  m_group->SetAlpha(m_animationCurve.At(m_progress));
}

void AnimatedBarController::Init(Values values, bool isEnemy) {
  m_values = std::move(values);
  const BarColors& colors = isEnemy ? m_enemyColors : m_friendColors;
  m_actualFill->color = colors.fillColor;
  m_absentBar->color = colors.absentColor;
  UpdateBar(false);
}

void AnimatedBarController::UpdateBar(bool animate) {
  if (!m_values.player) return;
  const float last = std::exchange(m_value, Get(m_values.current));
  m_actualFill->SetFillAmount(Share(m_value));
  if (m_currentValueText && m_value != last) m_currentValueText->text = std::to_string(std::lround(m_value));
  if (!animate || m_trail < m_value) m_trail = m_value;
  m_transitionalValue = std::max(last, m_value);
  ShowTrail();
  if (animate && m_optionalEffect) m_optionalEffect->Animate(Share(m_value), Share(last));
  if (animate && m_value < last) ShowLoss();
}

void AnimatedBarController::ShowLoss() {
  if (m_iconAnimator) m_iconAnimator->SetTrigger("Play");
  if (!m_particles) return;
  const Rect bar = RectOf(m_actualFill->Object())->Area();
  m_particles->Object().SetLocalPosition(Vec3(bar.min + bar.size * Vec2(Share(m_value), 0.5f), 0));
  m_particles->Play("Show");
}

void AnimatedBarController::OnFrame() {
  if (IsAtRest() || (m_values.mayFall && !m_values.mayFall())) return;
  const bool isLate = m_additionalChangeSpeed > 0 && m_trail > m_transitionalValue;
  const float step = m_parameterChangeSpeed * 60 * Clock::FrameTime() / (isLate ? m_additionalChangeSpeed : 1);
  m_trail = MoveTowards(m_trail, isLate ? m_transitionalValue : m_value, step);
  ShowTrail();
}

// 0 if the player has left the battle.
int AnimatedBarController::Get(int PlayerHealth::*part) const {
  return m_values.player ? m_values.player->Health().*part : 0;
}

float AnimatedBarController::Share(float value) const {
  const int most = Get(m_values.most);
  return most > 0 ? value / most : 0;
}

void AnimatedHealthBarController::OnFrame() {
  AnimatedBarController::OnFrame();
  m_healthRestoreFill->SetFillAmount(Share(Get(&PlayerHealth::desired)));
  if (!m_isHealing && m_glow == 0) return;
  const float pulse = m_animationCurve.At(static_cast<float>(std::fmod(Clock::Now(), 1.0)));
  m_glow = m_isHealing ? pulse : std::max(m_glow - 3 * Clock::FrameTime(), 0.0f);
  m_healingImage->color = m_healingColor;
  m_healingImage->color.a = m_glow;
}

static const Registered<HealthBarRadialEffect> registeredEffect;
static const Registered<AnimatedBarController> registeredBar;
static const Registered<AnimatedHealthBarController> registeredHealth;

}  // namespace game
