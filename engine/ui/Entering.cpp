#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/core/PlainText.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

const Registered<Dropdown> registeredDropdown;
const Registered<InputField> registeredInputField;

}  // namespace

void Dropdown::SetQuietly(int value) {
  m_value = std::clamp(value, 0, std::max(int(options.size()) - 1, 0));
  Refresh();
}

void Dropdown::Set(int value) {
  const int before = m_value;
  SetQuietly(value);
  if (m_value != before) changed.Raise(m_value);
}

void Dropdown::Refresh() {
  const bool isKnown = m_value >= 0 && m_value < int(options.size());
  if (caption) caption->text = isKnown ? options[std::size_t(m_value)] : "";
  if (m_isOpen) Open();
}

void Dropdown::OnPointerClick(PointerEvent&) {
  if (!IsInteractable()) return;
  m_isOpen ? Close() : Open();
}

// Selecting anything else closes the list, except one of its rows: a press selects the row, and the click that chooses
// it is still to come.
void Dropdown::OnDeselected() {
  const Ref<SceneObject> selected = SelectedObject();
  if (!list || !selected || !selected->IsAtOrBelow(list->Object())) Close();
}

void Dropdown::Open() {
  RemoveList();
  if (!list || !item) return;
  m_isOpen = true;
  item->Object().SetActive(false);
  for (int i = 0; i < int(options.size()); ++i) {
    SceneObject& row = SceneObject::Copy(item->Object(), {.parent = item->Object().Parent()});
    m_rows.push_back(row);
    if (Ref<Text> text = row.FindInChildren<Text>(Which::All)) text->text = options[std::size_t(i)];
    if (Ref<Toggle> toggle = row.FindInChildren<Toggle>(Which::All)) {
      toggle->SetQuietly(i == m_value);
      toggle->changed += {this, [this, i](bool) { Choose(i); }};
    }
    row.SetActive(true);
  }
  list->Object().SetActive(true);
  PlaceList();
}

// Makes the list as high as its rows, but no higher than in its .ui file.
void Dropdown::PlaceList(float unfolded) {
  const UiRect& rows = *RectOf(*item->Object().Parent());
  if (&rows == list.Get()) return;
  if (m_mostHeight == 0) {
    m_mostHeight = list->Size().y;
    m_below = -list->OffsetMax().y;
  }
  LayoutNow(*list);
  const float around = list->Size().y - RectOf(*rows.Object().Parent())->Size().y;
  const float height = std::min(rows.Size().y + around, m_mostHeight) * unfolded;
  list->PlaceFromTopLeft(1, m_below, height);
  const float gap = m_below - RectOf(Object())->Size().y;
  if (list->WorldCorners()[0].y < 0) list->PlaceFromTopLeft(1, -height - gap, height);
}

void Dropdown::Close() {
  m_isOpen = false;
  Fold();
}

void Dropdown::RemoveList() {
  for (const Ref<SceneObject>& row : std::exchange(m_rows, {})) {
    if (row) row->Destroy();
  }
  if (list) list->Object().SetActive(false);
}

void Dropdown::Choose(int value) {
  Close();
  Set(value);
}

void InputField::Focus(bool on) {
  if (on == m_isFocused) return;
  m_isFocused = on;
  if (on) {
    Select(Object());
  } else {
    ended.Raise(text);
  }
}

void InputField::OnPointerClick(PointerEvent&) {
  if (IsInteractable()) Focus(true);
}

// A press elsewhere ends the input. Letters typed in that frame still count.
void InputField::OnDeselected() {
  if (m_isFocused) TakeInput();
  Focus(false);
}

void InputField::TakeInput() {
  const Input& input = Input::Current();
  std::u32string letters = FromUtf8(text);
  for (char32_t letter : FromUtf8(input.Typed())) {
    if (letter == U'\b' && !letters.empty()) letters.pop_back();
    if (letter >= ' ' && letter != 0x7F) letters += letter;
  }
  if (characterLimit > 0 && letters.size() > std::size_t(characterLimit)) letters.resize(std::size_t(characterLimit));
  const std::string now = ToUtf8(letters);
  if (now != text) {
    text = now;
    changed.Raise(text);
  }
  if (input.WentDown(KeyCode::Enter) || input.WentDown(KeyCode::KeypadEnter)) Focus(false);
}

void InputField::KeepUp() {
  Widget::KeepUp();
  if (m_isFocused) {
    Input::Current().isWriting = true;
    TakeInput();
  }
  const bool hasCaret = m_isFocused && int(Clock::RealNow() * 2) % 2 == 0;
  if (label) label->text = hasCaret ? text + "|" : text;
  if (hint) hint->Enable(text.empty() && !m_isFocused);
}

}  // namespace engine
