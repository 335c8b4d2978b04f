#include "game/devtools/OptionView.h"

#include <array>
#include <charconv>

#include "engine/assets/Asset.h"
#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/gui/widgets/controls/ToggleWrapper.h"

namespace game {
namespace {

using Kind = TypeInfo::Kind;

std::string_view TemplateOf(const DebugOption& option) {
  if (option.source.find().KindOf(option.field) == Kind::Bool) return "Gui/Parts/OptionSwitch";
  return option.min < option.max ? "Gui/Parts/OptionSlider" : "Gui/Parts/OptionField";
}

float ToNumber(std::string_view text) {
  float number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

std::string ToText(float number) {
  std::array<char, 32> text;
  const char* end = std::to_chars(text.data(), text.data() + text.size(), number, std::chars_format::general, 3).ptr;
  return {text.data(), static_cast<std::size_t>(end - text.data())};
}

// What was typed, moved into the option's range if it is a number.
std::string InRange(const DebugOption& option, std::string_view typed) {
  const Kind kind = option.source.find().KindOf(option.field);
  if ((kind != Kind::Integer && kind != Kind::Real) || !ReadNumber<float>(typed)) return std::string(typed);
  const float number = ToNumber(typed), most = option.max > option.min ? option.max : number;
  if (number >= option.min && number <= most) return std::string(typed);
  return ToText(std::max(option.min, std::min(number, most)));
}

}  // namespace

OptionView& OptionView::Create(const DebugOption& option, SceneObject& list) {
  OptionView& view =
      *SceneObject::Copy(*Resources::Load<SceneObject>(TemplateOf(option)), {.parent = list}).Find<OptionView>();
  view.Init(option);
  return view;
}

void OptionView::Init(const DebugOption& option) {
  m_option = &option;
  m_name->text = option.name;
  if (const auto field = Object().FindInChildren<InputField>()) {
    field->ended += {this, [this](const std::string& text) { Write(text); }};
  }
  if (const auto toggle = Object().Find<ToggleWrapper>()) {  // asked first, since a toggle may contain a slider
    toggle->ValueChanged += {this, [this](bool on) { Write(on ? "true" : "false"); }};
  } else if (const auto slider = Object().FindInChildren<Slider>()) {
    slider->SetRange(option.min, option.max);
    slider->wholeNumbers = option.source.find().KindOf(option.field) == Kind::Integer;
    slider->changed += {this, [this](float value) { Write(ToText(value)); }};
  }
  OnFrame();
}

void OptionView::Write(std::string_view text) {
  TunedRecord record = m_option->source.find();
  const bool isFree = record && !m_option->source.isLocked(m_option->field);
  if (isFree && record.Set(m_option->field, InRange(*m_option, text))) m_option->source.changed();
  m_shown.clear();
}

void OptionView::OnFrame() {
  const TunedRecord record = m_option->source.find();
  const auto field = Object().FindInChildren<InputField>();
  if (!record || (field && field->IsFocused())) return;
  if (const std::string now = record.Get(m_option->field); now != m_shown) Show(m_shown = now);
}

void OptionView::Show(std::string_view text) {
  if (const auto field = Object().FindInChildren<InputField>()) field->text = text;
  if (const auto toggle = Object().Find<ToggleWrapper>()) return toggle->SetQuietly(text == "true");
  if (const auto slider = Object().FindInChildren<Slider>()) slider->SetQuietly(ToNumber(text));
}

static const Registered<OptionView> registered;

}  // namespace game
