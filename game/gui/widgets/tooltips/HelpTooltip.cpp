#include "game/gui/widgets/tooltips/HelpTooltip.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/ui/UiRect.h"
#include "game/data/texts/Locale.h"
#include "game/gui/Canvases.h"
#include "game/gui/widgets/tooltips/TouchOutsideHandler.h"

namespace game {

void HelpTooltip::InitWithText(std::string_view key, float width, Align alignment, TooltipPlace place,
                               TopCanvas& container) {
  m_text->alignment = alignment;
  m_text->text = Locale::TryGet(key);
  RectOf(Object())->SetSize({width, 0});
  Init(place, container);
}

void HelpTooltip::InitWithPrefab(const SceneObject& content, TooltipPlace place, TopCanvas& container) {
  m_text->Object().SetActive(false);
  SceneObject& copy = SceneObject::Copy(content, {.parent = Object()});
  const Vec2 size = RectOf(copy)->Size();
  copy.Add<LayoutSize>().minimum = size;
  const Padding& padding = m_verticalLayoutGroup->padding;
  RectOf(Object())->SetSize({size.x + static_cast<float>(padding.left + padding.right), 0});
  Init(place, container);
}

void HelpTooltip::Init(TooltipPlace place, TopCanvas& container) {
  m_container = container;
  UpdatePlace(place);
  m_touchOutsideHandler = Object().Add<TouchOutsideHandler>();
  m_touchOutsideHandler->OnPointerDown += {this, [this](Ref<SceneObject>) { OnOutsideClick.Raise(); }};
  AddHost(Object());
  m_canvasGroup->SetAlpha(0);
  StartRoutine(Appear());
}

void HelpTooltip::AddHost(SceneObject& object) { m_touchOutsideHandler->AddHost(object); }

void HelpTooltip::UpdatePlace(TooltipPlace place) {
  const Ref<UiRect> tails[] = {m_tailBottom, m_tailLeft,  m_tailTop,  m_tailRight,  m_tailTop,
                               m_tailBottom, m_tailRight, m_tailLeft, m_tailCurrent};  // in the order of TooltipPlace
  m_place = place;
  m_tailCurrent = tails[static_cast<int>(place)];
  for (const auto& tail : {m_tailTop, m_tailBottom, m_tailLeft, m_tailRight}) {
    tail->Object().SetActive(tail == m_tailCurrent);
  }
}

// Waits a frame, since the bubble's height isn't known before its first layout.
Routine HelpTooltip::Appear() {
  co_await nextFrame();
  CorrectPosition();
  while (m_canvasGroup->Alpha() < 1) {
    m_canvasGroup->SetAlpha(std::min(m_canvasGroup->Alpha() + m_fadeSpeed * Clock::FrameTime(), 1.0f));
    co_await nextFrame();
  }
}

// The bubble moves into the canvas; its tail stays at the button.
void HelpTooltip::CorrectPosition() {
  constexpr float Aside[] = {0, 1, 0, -1, 0, 0, 0, 0, 0}, Up[] = {1, 0, -1, 0, 0, 0, 0, 0, 0};  // for each TooltipPlace
  UiRect& bubble = *RectOf(Object());
  const Vec2 lower = bubble.AnchoredPosition() - bubble.Size() * bubble.Pivot();
  const Vec2 inside = glm::max(glm::min(lower, m_container->CanvasRect().size - bubble.Size()), Vec2(0));
  const Vec2 move = inside - lower;
  const bool isBeside = m_tailCurrent == m_tailLeft || m_tailCurrent == m_tailRight;
  const auto place = static_cast<int>(m_place);
  Vec2 room{0};
  if (m_tailCurrent) {
    const Vec2 along = isBeside ? Vec2(0, move.y) : Vec2(move.x, 0);
    m_tailCurrent->SetAnchoredPosition(m_tailCurrent->AnchoredPosition() - along);
    // Size().y is the length of every tail: those at the sides are turned by 90 degrees, which Size() ignores.
    room = m_tailCurrent->Size().y * Vec2(Aside[place], Up[place]);
  }
  bubble.SetAnchoredPosition(bubble.AnchoredPosition() + move + room);
  PositionCorrected.Raise();
}

static const Registered<HelpTooltip> registered;

}  // namespace game
