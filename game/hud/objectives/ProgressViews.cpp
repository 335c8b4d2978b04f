#include "game/hud/objectives/ProgressViews.h"

#include <string>

#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"

namespace game {

void ProgressBarView::SetProgress(float value) {
  if (m_maxWidth == 0) m_maxWidth = m_progressLine->Size().x;
  m_progressLine->SetSize({Lerp(m_minWidth, m_maxWidth, value), m_progressLine->Size().y});
}

void ProgressBarView::SetColor(const Color& color) { m_progressLine->Object().Find<Image>()->color = color; }

void ProgressBarPointView::SetCrowd(int attackers, int defenders) {
  m_hasConflict = attackers > 0 && defenders > 0;
  m_effect->Enable(m_hasConflict);
  SetActive(m_hasConflict ? "Conflict" : attackers > 0 ? "Count" : "Nothing");
  for (const TextByKey& text : m_texts) text.text->text = std::to_string(attackers);
}

void ProgressBarPointView::SetActive(std::string_view key) {
  for (const ImageByKey& image : m_images) image.image->Enable(image.key == key);
  for (const TextByKey& text : m_texts) text.text->Enable(text.key == key);
}

void ProgressBarPointView::OnFrame() {
  const float now = ToEuler(Object().LocalRotation()).z;
  const float lean = MoveTowardsAngle(now, m_directionAngle * m_direction, m_rotationSpeed * Clock::FrameTime());
  Object().SetLocalRotation(FromEuler({0, 0, lean}));
  m_stateTransorm->SetLocalRotation(FromEuler({0, 0, -lean}));
  if (!m_hasConflict) return;
  m_effect->color = m_effectEndColor;
  m_effect->color.a = PingPong(static_cast<float>(Clock::Now()), 1);
}

static const Registered<ProgressBarView> registeredBar;
static const Registered<ProgressBarPointView> registeredPoint;

}  // namespace game
