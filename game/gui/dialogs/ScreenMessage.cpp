#include "game/gui/dialogs/ScreenMessage.h"

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/render/Pipeline.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/gui/dialogs/BusyToken.h"

namespace game {
namespace {

constexpr Color Yellow{1, 0.92f, 0.016f, 1}, White{1, 1, 1, 1};

// On the weakest devices messages come and go without movement.
bool IsAnimated() { return Rendering::QualityLevel() > 0; }

}  // namespace

void ConnectionElement::Show(bool show, std::string_view text) {
  m_label->text = text;
  if (Object().IsSetActive() != show) Object().SetActive(show);
}

void MessageElement::Init(std::string_view text, float seconds, std::optional<Color> color) {
  m_messageText->text = text;
  if (color) m_messageText->color = *color;
  const bool isAnimated = IsAnimated();
  if (isAnimated) m_animator->SetTrigger("show");
  GameObjectExtensions::StartBehaviourTimer(*this, {.delaySeconds = seconds, .ignoreTimeScale = true},
                                            [this, isAnimated] {
                                              if (!isAnimated) return Kill();
                                              m_animator->SetTrigger("hide");
                                            });
}

void MessageElement::Hide() {
  if (m_isHiding) return;
  m_isHiding = true;
  if (!IsAnimated()) return Kill();
  m_animator->SetTrigger("quick_hide");
}

void ScreenMessage::ShowWarning(std::string_view text, float delaySeconds) {
  if (delaySeconds <= 0) return ShowText(text, Yellow);
  Call(delaySeconds, [this, later = std::string(text)] { ShowText(later, Yellow); });
}

void ScreenMessage::ShowMessage(std::string_view text) { ShowText(text, White); }

void ScreenMessage::ShowText(std::string_view text, std::optional<Color> color) {
  GameObjectExtensions::InstantiateInParent<MessageElement>(*m_messageElemPrefab, m_layoutRoot->Object())
      ->Init(text, m_showInfoDuration, color);
  HideOldest();
  if (!IsAnimated()) return;
  m_slideMessagesUp.Stop();
  const Vec2 oneLineLower = m_layoutRoot->AnchoredPosition() - Vec2(0, RectOf(*m_messageElemPrefab)->Size().y);
  m_slideMessagesUp = StartRoutine(SlideMessagesUp(oneLineLower));
}

// Messages that are already fading out still count towards m_maxMessages.
void ScreenMessage::HideOldest() {
  const std::vector<SceneObject*> lines = m_layoutRoot->Object().Children();
  const int surplus = static_cast<int>(lines.size()) - m_maxMessages;
  for (int i = 0; i < surplus; ++i) lines[static_cast<std::size_t>(i)]->Find<MessageElement>()->Hide();
}

Routine ScreenMessage::SlideMessagesUp(Vec2 from) {
  const double start = Clock::RealNow();
  for (float share = 0; share < 1; co_await nextFrame()) {
    share = InverseLerp(0, m_slideUpDuration, static_cast<float>(Clock::RealNow() - start));
    m_layoutRoot->SetAnchoredPosition(glm::mix(from, m_defaultMessagesPosition, share));
  }
}

void ScreenMessage::ShowConnection(bool connecting, std::string_view text) {
  m_retainCount += connecting ? 1 : -1;
  m_connectionElement->Show(m_retainCount > 0, text);
}

bool ScreenMessage::KeepsWaiting(const GuiControllerBase& view) const {
  const Ref<Canvas> canvas = view.OwnCanvas(), curtain = m_connectionElement->Object().FindInChildren<Canvas>();
  return canvas && curtain && canvas->sortingOrder < curtain->sortingOrder;
}

BusyToken::BusyToken(std::string_view text) {
  const Ref<IGuiManager> manager = TheGame::ioc().getClass<IGuiManager>();
  const Ref<ScreenMessage> messages =
      manager ? manager->TryGetOrCreate<ScreenMessage>(DisplayMode::Persistent) : nullptr;
  if (!messages) return;
  messages->ShowConnection(true, text);
  m_end = std::shared_ptr<void>(nullptr, [messages](void*) {
    if (messages) messages->ShowConnection(false, {});
  });
}

void ScreenMessage::Dispose() {
  StopRoutines();
  GuiController::Dispose();
}

void Lightbox::ShowMessage(std::string_view message) {
  m_label->text = message;
  Object().Find<CanvasGroup>()->SetAlpha(1);
  m_fade.Stop();
  m_fade = StartRoutine(FadeOut());
}

Routine Lightbox::FadeOut() {
  constexpr float Step = 0.1f;
  const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
  co_await seconds(m_time);
  for (; group->Alpha() > 0; co_await nextFrame()) group->SetAlpha(group->Alpha() - Step);
}

static const Registered<ConnectionElement> registeredConnection;
static const Registered<MessageElement> registeredElement;
static const Registered<ScreenMessage> registeredMessage;
static const Registered<Lightbox> registeredLightbox;

}  // namespace game
