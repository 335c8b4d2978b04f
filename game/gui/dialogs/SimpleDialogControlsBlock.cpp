#include "game/gui/dialogs/SimpleDialogControlsBlock.h"

#include <algorithm>
#include <cmath>

#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/texts/Locale.h"
#include "game/gui/widgets/effects/GuiEffect.h"

namespace game {
namespace {

constexpr std::string_view BlockedButtonTimerPattern = "({0})";

// The button must be active already: activating it brings back the template's text.
void SetText(const Ref<engine::Button>& button, std::string text) {
  if (!button) return;
  if (const Ref<Text> label = button->Object().FindInChildren<Text>(Which::All)) label->text = std::move(text);
}

std::string PriceOrText(std::string_view text) {
  const auto number = ReadNumber<std::int64_t>(text);
  return number ? Formatter::SplitNumber(*number) : Locale::TryGet(text);
}

}  // namespace

void SimpleDialogControlsBlock::SetBaseData(const OkLook& look) {
  SetMiddleText(look.text);
  ShowButtons({m_okButton, look.withSendLog ? m_sendLogButton : nullptr});
  SetText(m_okButton, PriceOrText(look.okText));
}

void SimpleDialogControlsBlock::SetBaseData(std::string_view text, std::string_view yesText, std::string_view noText) {
  SetMiddleText(text);
  ShowButtons({m_yesButton, m_noButton});
  SetText(m_yesButton, Locale::TryGet(yesText));
  SetText(m_noButton, Locale::TryGet(noText));
}

void SimpleDialogControlsBlock::ShowButtons(const std::vector<Ref<engine::Button>>& shown) {
  for (const auto& button : {m_okButton, m_yesButton, m_noButton, m_optionalButton, m_sendLogButton}) {
    if (button) button->Object().SetActive(std::ranges::find(shown, button) != shown.end());
  }
}

void SimpleDialogControlsBlock::SetMiddleText(std::string_view text) { m_label->text = text; }

void SimpleDialogControlsBlock::SetOptionalButton(std::string_view text, std::string_view spriteMapId) {
  if (m_optionalButton) m_optionalButton->Object().SetActive(true);
  if (m_optionalButtonIcon) m_optionalButtonIcon->sprite = m_spritesMap.GetSprite(spriteMapId);
  if (m_optionalText) m_optionalText->text = text;
}

void SimpleDialogControlsBlock::SetResData(const std::string& okButtonResource) {
  const Ref<Image> back = m_okButton ? m_okButton->Object().Find<Image>() : nullptr;
  if (back) back->sprite = m_spritesMap.GetSprite(okButtonResource + "_button");
  if (m_okButtonIcon) m_okButtonIcon->sprite = m_spritesMap.GetSprite(okButtonResource);
}

void SimpleDialogControlsBlock::DisableButton(SimpleDialogButton type, bool enable) {
  const Ref<engine::Button> button = GetButtonByType(type);
  if (!button) return;
  GuiEffect::DesaturateEnable(!enable, button->Object(), *this);
  button->interactable = enable;
}

Ref<engine::Button> SimpleDialogControlsBlock::GetButtonByType(SimpleDialogButton type) const {
  switch (type) {
    case SimpleDialogButton::Ok: return m_okButton;
    case SimpleDialogButton::Yes: return m_yesButton;
    case SimpleDialogButton::No: return m_noButton;
    case SimpleDialogButton::Optional: return m_optionalButton;
  }
  return nullptr;
}

Routine SimpleDialogControlsBlock::SetNoButtonAsDelayed(SimpleDialogButton type, float delaySeconds,
                                                        std::string textKey) {
  const std::string text = Locale::TryGet(textKey);
  DisableButton(type, false);
  for (; delaySeconds > 0; --delaySeconds) {
    SetText(GetButtonByType(type), text + Format(BlockedButtonTimerPattern, std::lround(delaySeconds)));
    co_await seconds(1);
  }
  DisableButton(type, true);
  SetText(GetButtonByType(type), text);
}

static const Registered<SimpleDialogControlsBlock> registered;

}  // namespace game
