#include "engine/ui/Widgets.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace engine {
namespace {

const Registered<Button> registeredButton;
const Registered<Toggle> registeredToggle;
const Registered<ToggleGroup> registeredToggleGroup;

constexpr float FadeSeconds = 0.1f;

// Groups find their members here. Each toggle enters itself, whether code or a document makes it.
std::vector<Toggle*> allToggles;

}  // namespace

bool Widget::IsInteractable() const { return interactable && !IsBlocked(Object()); }

void Widget::OnPointerDown(PointerEvent& pointer) { m_pressedBy = &pointer; }
void Widget::OnPointerUp(PointerEvent&) { m_pressedBy = nullptr; }
void Widget::OnPointerExit(PointerEvent&) { m_pressedBy = nullptr; }

void Widget::KeepUp() {
  // A widget that is hidden during a press isn't told when the press ends.
  if (m_pressedBy && m_pressedBy->pressed != Ref(Object())) m_pressedBy = nullptr;
  const bool isDimmed =
      !interactable || IsBlocked(Object(), [](const CanvasGroup& group) { return group.dimsWidgets; });
  const Look look = isDimmed ? Look::Disabled : m_pressedBy ? Look::Pressed : Look::Normal;
  if (look == m_look) return;
  m_look = look;
  const Ref<Graphic> graphic = target ? target : Object().Find<Graphic>();
  if (!graphic) return;
  const Color colors[] = {Color{}, pressedColor, disabledColor};  // in the order of Look
  graphic->FadeColor(colors[int(look)], FadeSeconds, true);
}

void Button::OnPointerClick(PointerEvent&) {
  if (IsInteractable()) clicked.Raise();
}

Toggle::Toggle() { allToggles.push_back(this); }
Toggle::~Toggle() { std::erase(allToggles, this); }

void Toggle::Set(bool on) { Change(on, false); }
void Toggle::SetQuietly(bool on) { Change(on, true); }

void Toggle::Change(bool on, bool quietly) {
  if (on == m_on) return;
  if (m_group) {
    if (!on && !m_group->allowAllOff && m_group->On().size() == 1) return;
    for (const Ref<Toggle>& other : on ? m_group->On() : std::vector<Ref<Toggle>>{}) {
      if (!other || !other->m_on) continue;
      other->m_on = false;
      other->ShowMark();
      if (!quietly) other->changed.Raise(false);
    }
  }
  m_on = on;
  ShowMark();
  if (!quietly) changed.Raise(on);
}

void Toggle::OnPointerClick(PointerEvent&) {
  if (IsInteractable()) Set(!m_on);
}

void Toggle::ShowMark() {
  if (mark && mark->IsEnabled() != m_on) mark->Enable(m_on);
}

void Toggle::KeepUp() {
  Widget::KeepUp();
  ShowMark();
}

std::vector<Ref<Toggle>> ToggleGroup::On() const {
  std::vector<Ref<Toggle>> on;
  for (Toggle* toggle : allToggles) {
    if (const Ref<Toggle> alive = toggle; alive && toggle->m_on && toggle->m_group == Ref(*this)) on.push_back(alive);
  }
  return on;
}

void ToggleGroup::SetAllOff() {
  const bool allowed = std::exchange(allowAllOff, true);
  for (const Ref<Toggle>& toggle : On()) {
    if (toggle) toggle->Set(false);
  }
  allowAllOff = allowed;
}

}  // namespace engine
