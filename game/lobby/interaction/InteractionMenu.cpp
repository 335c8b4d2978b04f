#include "game/lobby/interaction/InteractionMenu.h"

#include "engine/core/Engine.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/gui/widgets/effects/Animations.h"

namespace game {
namespace {

constexpr float ButtonFadeSpeed = 6;

}  // namespace

void InteractionButton::OnStart() {
  m_activatedButtonGroup->SetAlpha(0);
  SetVisible(false, {.hideCompletely = true});
  m_actualButtonCanvasGroup->blocksTouches = false;
}

bool InteractionButton::IsShown() const { return m_actualButtonCanvasGroup->blocksTouches; }

void InteractionButton::Show() {
  if (IsShown()) return;
  m_actualButtonCanvasGroup->blocksTouches = true;
  CrossFadeAlpha(1, ButtonFadeSpeed);
}

void InteractionButton::Hide(Action finished) {
  constexpr float Delay = 0.5f;
  if (!IsShown()) return;
  SetActivatedState(false);
  m_actualButtonCanvasGroup->blocksTouches = false;
  CrossFadeAlpha(0, ButtonFadeSpeed, Delay, std::move(finished));
}

void InteractionButton::SetIcon(Ref<Sprite> icon) { m_icon->sprite = icon; }
void InteractionButton::SetActivatedState(bool on) { m_activatedButtonGroup->SetAlpha(on ? 1 : 0); }
void InteractionButton::AnimateUp() { m_animator->AnimateUp(); }
void InteractionButton::AnimateDown() { m_animator->AnimateDown(); }

void InteractionSlider::OnEnable() { SetWidth(m_targetSize = m_baseSize); }

void InteractionSlider::OnFrame() {
  SetWidth(Lerp(m_rectTransform->Size().x, m_targetSize, Clock::FrameTime() * m_slideSpeed));
}

void InteractionSlider::SetWidth(float width) { m_rectTransform->SetSize({width, m_rectTransform->Size().y}); }

void InteractionSlider::Show(int itemsCount, std::string_view text) {
  m_targetSize = m_baseSize + m_baseOffset + m_itemSize * static_cast<float>(itemsCount);
  m_currentInteractionText->text = text;
}

void InteractionView::Show(const Interaction& interaction, Ref<Sprite> defaultIcon) {
  m_interaction = interaction;
  m_text->text = interaction.Name;
  m_icon->sprite = interaction.Icon ? interaction.Icon : defaultIcon;
  Object().SetActive(true);
  if (interaction.InteractionType == Interaction::Type::Back) Object().SetSiblingIndex(0);
}

void NestedInteractionView::AnimateUp() { m_iconAnimator->AnimateUp(); }
void NestedInteractionView::AnimateDown() { m_iconAnimator->AnimateDown(); }

void InteractionMenu::OnStart() {
  if (m_active) return;
  Group()->SetAlpha(0);
  Object().SetActive(false);
}

void InteractionMenu::SetActive(bool active, Action finished) {
  if (std::exchange(m_active, active) == active) return;
  if (active) {
    Object().SetActive(true);
    CrossFadeAlpha(1, m_fadeSpeed, 0, std::move(finished));
    return;
  }
  m_slider->Hide();
  CrossFadeAlpha(0, m_fadeSpeed, 0, [this, finished = std::move(finished)] {
    if (finished) finished();
    Object().SetActive(false);
  });
}

static const Registered<InteractionButton> registeredButton;
static const Registered<InteractionSlider> registeredSlider;
static const Registered<InteractionView> registeredView;
static const Registered<NestedInteractionView> registeredNested;
static const Registered<InteractionMenu> registeredMenu;

}  // namespace game
