#include "game/gui/widgets/tooltips/ButtonHelpTooltip.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/data/texts/Locale.h"
#include "game/gui/Canvases.h"

namespace game {

void HelpTooltip::Show(std::string_view key, const UiRect& button) {
  m_text->text = Locale::TryGet(key);
  UiRect& bubble = *RectOf(Object());
  bubble.SetAnchors(Vec2(0), Vec2(0));
  bubble.SetPivot({0.5f, 1});
  bubble.SetAnchoredPosition(TopCanvas::Instance()->LowerLeftOf(button) + Vec2(button.Size().x / 2, 0));
  m_canvasGroup->SetAlpha(0);
  StartRoutine(Appear());
}

Routine HelpTooltip::Appear() {
  constexpr float FadeSpeed = 10;  // a second
  UiRect& bubble = *RectOf(Object());
  const float left = bubble.AnchoredPosition().x - bubble.Size().x / 2;
  const float room = TopCanvas::Instance()->CanvasRect().size.x - bubble.Size().x;
  const float aside = std::clamp(left, 0.0f, room) - left;
  m_tail->SetAnchoredPosition(m_tail->AnchoredPosition() - Vec2(aside, 0));
  bubble.SetAnchoredPosition(bubble.AnchoredPosition() + Vec2(aside, -m_tail->Size().y));
  while (m_canvasGroup->Alpha() < 1) {
    co_await nextFrame();
    m_canvasGroup->SetAlpha(std::min(m_canvasGroup->Alpha() + FadeSpeed * Clock::FrameTime(), 1.0f));
  }
}

void ButtonHelpTooltip::OnEnable() { Object().Find<Button>()->clicked += {this, &ButtonHelpTooltip::OnButtonClick}; }

void ButtonHelpTooltip::OnDisable() {
  Object().Find<Button>()->clicked -= {this, &ButtonHelpTooltip::OnButtonClick};
  Hide();
}

void ButtonHelpTooltip::OnButtonClick() {
  if (m_tooltip) return Hide();
  const Ref<SceneObject> bubble = Resources::Load<SceneObject>("Gui/Tooltips/HelpTooltip");
  m_tooltip = SceneObject::Copy(*bubble, {.parent = TopCanvas::Instance()->Object()});
  m_tooltip->Find<HelpTooltip>()->Show(Text, *RectOf(Object()));
}

void ButtonHelpTooltip::Hide() {
  if (m_tooltip) m_tooltip->Destroy();
  m_tooltip = nullptr;
}

void ButtonHelpTooltip::OnFrame() {
  const auto touches = Input::Current().Touches();
  if (!m_tooltip || touches.empty() || touches.front().phase != TouchPhase::Began) return;
  const std::vector<UiHit> hits = PointerModule::Current().HitsAt(touches.front().position);
  for (Ref<SceneObject> at = hits.empty() ? nullptr : hits.front().object; at; at = at->Parent()) {
    if (at == m_tooltip || at == Ref(Object())) return;
  }
  Hide();
}

static const Registered<HelpTooltip> registered;
static const Registered<ButtonHelpTooltip> registeredButton;

}  // namespace game
