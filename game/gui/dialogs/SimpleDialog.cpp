#include "game/gui/dialogs/SimpleDialog.h"

#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

bool SimpleDialog::Begin(SimpleDialogType type, const DialogTexts& texts) {
  if (m_type != SimpleDialogType::None) {
    CinderLog::LogError("SimpleDialog already inited like {0}", EnumName(m_type));
    return false;
  }
  m_type = type;
  m_title->text = ToUpper(Locale::TryGet(texts.title));
  m_label->text =
      Locale::TryGetWith(texts.text, std::vector<LocaleArgument>(texts.arguments.begin(), texts.arguments.end()));
  const bool isQuestion = type == SimpleDialogType::YesNo;
  m_yesButton->Object().SetActive(isQuestion);
  m_noButton->Object().SetActive(isQuestion);
  m_okButton->Object().SetActive(!isQuestion);
  // Behind its activation: that writes the template's own text.
  m_okButton->Object().FindInChildren<Text>(Which::All)->text = Locale::TryGet(texts.okText);
  return true;
}

void SimpleDialog::InitOkDialog(const DialogTexts& texts) { Begin(SimpleDialogType::Ok, texts); }

void SimpleDialog::InitYesNoDialog(const DialogTexts& texts) { Begin(SimpleDialogType::YesNo, texts); }

void SimpleDialog::InitOkDialogWithTimer(const DialogTexts& texts, float seconds, Action onFinish) {
  if (!Begin(SimpleDialogType::Timer, texts)) return;
  m_timerText = Locale::TryGet(texts.text);
  m_timeLeft = seconds;
  m_onFinish = std::move(onFinish);
  ShowTimeLeft();
}

void SimpleDialog::OnFrame() {
  if (m_timeLeft <= 0) return;
  m_timeLeft = std::max(0.0f, m_timeLeft - Clock::FrameTime());
  ShowTimeLeft();
  if (m_timeLeft == 0 && m_onFinish) m_onFinish();
}

void SimpleDialog::ShowTimeLeft() {
  const int wholeSeconds = static_cast<int>(m_timeLeft);
  m_label->text = Format(m_timerText, Converter::MsToFormatedString(wholeSeconds * 1000));
}

SimpleDialog& SimpleDialog::SetNormalizedSize(float width, float height) {
  m_mainFrame->SetSize(m_mainFrame->Size() * Vec2(width, height));
  return *this;
}

SimpleDialog& SimpleDialog::SetResourcesView(Ref<engine::Sprite> sprite, int count) {
  m_resourceFrame->Object().SetActive(true);
  m_resourceImage->overrideSprite = sprite;
  m_resourceText->text = std::to_string(count);
  return *this;
}

void SimpleDialog::Answer(Event<>& callback) {
  callback.Raise();
  callback.Clear();
  Close();
}

void SimpleDialog::Close() {
  m_timeLeft = 0;
  OnCloseCallback.Raise();
  OnCloseCallback.Clear();
  GuiController::Close();
}

void SimpleDialog::Dispose() {
  m_timeLeft = 0;
  for (Event<>* callback : {&OnOkCallback, &OnYesCallback, &OnCloseCallback}) callback->Clear();
  GuiController::Dispose();
}

static const Registered<SimpleDialog> registered;

}  // namespace game
