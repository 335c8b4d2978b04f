#include "game/gui/widgets/tooltips/ButtonHelpTooltip.h"

#include "engine/assets/Asset.h"
#include "engine/ui/UiRect.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/Canvases.h"
#include "game/gui/buttons/SpecialButton.h"

namespace game {
namespace {

using enum TooltipPlace;

struct PlaceRow {
  TooltipPlace mirror, tail;
  Vec2 pivot;
};
constexpr PlaceRow Places[] = {
    // in the order of TooltipPlace
    {Bottom, Top, {0.5f, 0}},
    {Left, Right, {0, 0.5f}},
    {Top, Bottom, {0.5f, 1}},
    {Right, Left, {1, 0.5f}},
    {CenterAbove, Bottom, {0.5f, 0.5f}},
    {CenterBelow, Top, {0.5f, 0.5f}},
    {CenterRight, Left, {0.5f, 0.5f}},
    {CenterLeft, Right, {0.5f, 0.5f}},
    {Auto, Auto, {0.5f, 0.5f}},
};
const PlaceRow& RowOf(TooltipPlace place) { return Places[static_cast<int>(place)]; }

Align Mirrored(Align align) {
  const int column = static_cast<int>(align) % 3;
  return column == 0 ? static_cast<Align>(static_cast<int>(align) + 2) : align;
}

}  // namespace

void ButtonHelpTooltip::OnCreate() {
  if (Locale::Current().RTL) m_textAnchor = Mirrored(m_textAnchor);
}

Event<>* ButtonHelpTooltip::Trigger() const {
  if (!m_showTooltipOnLongPress) return &Object().Find<Button>()->clicked;
  const Ref<SpecialButton> button = Object().Find<SpecialButton>();
  if (!button) CinderLog::LogError("Button must be SpecialButton to handle long press");
  return button ? &button->onLongPress : nullptr;
}

void ButtonHelpTooltip::OnEnable() {
  if (Event<>* trigger = Trigger()) *trigger += {this, &ButtonHelpTooltip::OnButtonClick};
}

void ButtonHelpTooltip::OnDisable() {
  if (Event<>* trigger = Trigger()) *trigger -= {this, &ButtonHelpTooltip::OnButtonClick};
  Hide();
}

void ButtonHelpTooltip::SetShowTooltipOnLongPress(bool on) {
  if (m_showTooltipOnLongPress == on) return;
  if (!Object().Find<SpecialButton>()) {
    return CinderLog::LogError("Button must be SpecialButton to handle long press");
  }
  const bool isEnabled = IsActiveAndEnabled();
  if (isEnabled) *Trigger() -= {this, &ButtonHelpTooltip::OnButtonClick};
  m_showTooltipOnLongPress = on;
  if (isEnabled) *Trigger() += {this, &ButtonHelpTooltip::OnButtonClick};
}

void ButtonHelpTooltip::OnButtonClick() {
  if (m_tooltip) return OnTooltipHide.Raise(*m_tooltip, true);
  TopCanvas& container = *TopCanvas::Instance();
  const Ref<SceneObject> bubble = Resources::Load<SceneObject>("Gui/Tooltips/HelpTooltip");
  m_tooltip = SceneObject::Copy(*bubble, {.parent = container.Object()}).Find<HelpTooltip>();
  if (m_type == Type::Prefab) {
    m_tooltip->InitWithPrefab(*m_prefab, CurrentPlace(), container);
  } else {
    m_tooltip->InitWithText(Text, m_textWidth, m_textAnchor, RowOf(CurrentPlace()).tail, container);
  }
  m_tooltip->AddHost(Object());
  SetTooltipPosition();
  m_tooltip->OnOutsideClick += By(this, [this] {
    if (m_tooltip) OnTooltipHide.Raise(*m_tooltip, false);  // null: Hide() was called in this frame
  });
  OnTooltipCreated.Raise(*m_tooltip);
}

void ButtonHelpTooltip::Hide() {
  if (m_tooltip) m_tooltip->Object().Destroy();
  m_tooltip = nullptr;
}

TooltipPlace ButtonHelpTooltip::CurrentPlace() const {
  if (m_place != Auto) return m_place;
  const float below = TopCanvas::Instance()->LowerLeftOf(*RectOf(Object())).y;
  return below >= m_minRequiredVerticalSpace ? Bottom : Top;
}

// Puts the bubble at the button's edge or middle. If there is no room, it stands on the opposite side from now on.
void ButtonHelpTooltip::SetTooltipPosition() {
  const TopCanvas& container = *TopCanvas::Instance();
  const TooltipPlace place = CurrentPlace();
  const UiRect& button = *RectOf(Object());
  UiRect& bubble = *RectOf(m_tooltip->Object());
  const Vec2 offset = m_place == Auto && place == Top ? Vec2(m_offset.x, -m_offset.y) : m_offset;
  bubble.SetAnchors(Vec2(0), Vec2(0));
  bubble.SetPivot(RowOf(RowOf(place).tail).pivot);
  bubble.SetAnchoredPosition(container.LowerLeftOf(button) + button.Size() * (Vec2(1) - RowOf(place).pivot) + offset);

  const bool isRight = place == Right || place == CenterRight, isLeft = place == Left || place == CenterLeft;
  if (m_place == Auto || m_isMirrored || !(isRight || isLeft)) return;
  const float x = bubble.AnchoredPosition().x;
  if (bubble.Size().x <= (isLeft ? x : container.CanvasRect().size.x - x)) return;
  m_isMirrored = true;
  m_place = RowOf(place).mirror;
  m_offset.x = -m_offset.x;
  m_tooltip->UpdatePlace(m_place);
  SetTooltipPosition();
}

static const Registered<ButtonHelpTooltip> registered;

}  // namespace game
