#include "game/gui/dialogs/SimpleDialog.h"

#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/dialogs/SimpleDialogControlsBlock.h"

namespace game {
namespace {

constexpr float ButtonDelay = 3;

std::string Localized(const std::string& text, const std::vector<std::string>& arguments) {
  const std::vector<LocaleArgument> filled(arguments.begin(), arguments.end());
  return Locale::TryGetWith(text, filled);
}

}  // namespace

void SimpleDialog::OnCreate() {
  GuiController::OnCreate();
  SetNormalizedSize(1, 1);
  m_resourceFrame->Object().SetActive(false);
  m_iconFrame->Object().SetActive(false);
}

bool SimpleDialog::Begin(SimpleDialogType type, std::string_view title) {
  if (m_type != SimpleDialogType::None) {
    CinderLog::LogError("SimpleDialog already inited like {0}", EnumName(m_type));
    return false;
  }
  m_type = type;
  m_title->text = ToUpper(Locale::TryGet(title));
  if (title.empty()) m_mainFrame->Object().Find<Image>()->overrideSprite = m_untitledLook;
  m_commonBlock->Object().SetActive(true);
  return true;
}

void SimpleDialog::InitOkDialog(const DialogTexts& texts) {
  if (!Begin(SimpleDialogType::Ok, texts.title)) return;
  m_commonBlock->SetBaseData(
      {.text = Localized(texts.text, texts.arguments), .okText = texts.okText, .withSendLog = texts.withSendLog});
}

void SimpleDialog::InitOkDialogWithTimer(const DialogTexts& texts, float seconds, Action onFinish) {
  const bool isFirst = m_type == SimpleDialogType::None;
  InitOkDialog(texts);
  if (!isFirst) return;
  m_type = SimpleDialogType::Timer;
  m_timerText = Locale::TryGet(texts.text);
  m_timeLeft = seconds;
  m_onFinish = std::move(onFinish);
  ShowTimeLeft();
}

void SimpleDialog::InitYesNoDialog(const DialogTexts& texts) {
  if (!Begin(SimpleDialogType::YesNo, texts.title)) return;
  m_commonBlock->SetBaseData(Localized(texts.text, texts.arguments), texts.yesText, texts.noText);
}

void SimpleDialog::InitDelayedYesNoDialog(const DialogTexts& texts, ButtonType delayed, std::string_view delayedText) {
  InitYesNoDialog(texts);
  StartRoutine(m_commonBlock->SetNoButtonAsDelayed(delayed, ButtonDelay, std::string(delayedText)));
}

void SimpleDialog::InitOptionalButton(std::string_view text, std::string_view spriteMapId, Action onAction) {
  m_commonBlock->SetOptionalButton(text, spriteMapId);
  OnOptionalCallback += std::move(onAction);
}

void SimpleDialog::OnFrame() {
  if (m_timeLeft <= 0) return;
  m_timeLeft = std::max(0.0, m_timeLeft - Clock::FrameTime());
  ShowTimeLeft();
  if (m_timeLeft == 0 && m_onFinish) m_onFinish();
}

void SimpleDialog::ShowTimeLeft() {
  const auto wholeSeconds = static_cast<std::int64_t>(m_timeLeft);
  m_commonBlock->SetMiddleText(Format(m_timerText, Converter::MsToFormatedString(wholeSeconds * 1000)));
}

SimpleDialog& SimpleDialog::SetNormalizedSize(float width, float height) {
  m_mainFrame->SetSizeDelta(m_defaultSize * Vec2(width, height));
  return *this;
}

SimpleDialog& SimpleDialog::SetResourcesView(Ref<engine::Sprite> sprite, int count) {
  m_resourceFrame->Object().SetActive(true);
  m_resourceImage->overrideSprite = sprite;
  m_resourceText->text = std::to_string(count);
  return *this;
}

SimpleDialog& SimpleDialog::SetImageView(Ref<engine::Sprite> sprite) {
  m_iconFrame->Object().SetActive(true);
  m_iconImage->overrideSprite = sprite;
  return *this;
}

SimpleDialog& SimpleDialog::SetButtonsInteractable(bool interactable) {
  m_buttonsGroup->interactable = interactable;
  return *this;
}

void SimpleDialog::DisableButton(ButtonType type) { m_commonBlock->DisableButton(type, false); }

void SimpleDialog::SetUnclosable(bool isUnclosable) { m_closeButton->SetActive(!isUnclosable); }

void SimpleDialog::SetType(SimpleDialogType type) { m_type = type; }

void SimpleDialog::Answer(Event<>& callback) {
  callback.Raise();
  callback.Clear();
  Close();
}

void SimpleDialog::OnOk() { Answer(OnOkCallback); }
void SimpleDialog::OnYes() { Answer(OnYesCallback); }
void SimpleDialog::OnNo() { Answer(OnNoCallback); }
void SimpleDialog::OnOptional() { Answer(OnOptionalCallback); }
void SimpleDialog::OnText() { OnTextCallback.Raise(); }

void SimpleDialog::OnEnterShop() {
  Close();
  OnShopEntered.Raise();
  OnShopEntered.Clear();
}

void SimpleDialog::Close() {
  m_timeLeft = 0;
  OnCloseCallback.Raise();
  OnCloseCallback.Clear();
  GuiController::Close();
}

void SimpleDialog::Dispose() {
  m_timeLeft = 0;
  for (Event<>* callback : {&OnOkCallback, &OnYesCallback, &OnNoCallback, &OnOptionalCallback, &OnCloseCallback,
                            &OnTextCallback, &OnShopEntered, &OnDestroyCallback}) {
    callback->Clear();
  }
  GuiController::Dispose();
}

void SimpleDialog::OnDestroy() { OnDestroyCallback.Raise(); }

static const Registered<SimpleDialog> registered;

}  // namespace game
