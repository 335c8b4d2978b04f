#pragma once
#include <string_view>

#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "game/gui/UICanvasGroupBase.h"
#include "game/lobby/interaction/Interaction.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

class IconVerticalAnimator;

// The button that appears near a thing or person that the player can do something with.
class InteractionButton : public UICanvasGroupBase {
 public:
  void Show();
  void Hide(Action finished);
  bool IsShown() const;
  void SetIcon(Ref<Sprite> icon);
  void SetActivatedState(bool on);  // looks pressed
  void AnimateUp();
  void AnimateDown();

  void OnStart() override;
  static void Fields(auto&& field) {
    using T = InteractionButton;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_animator, &T::m_activatedButtonGroup, &T::m_icon, &T::m_actualButtonCanvasGroup>);
  }

 private:
  Ref<IconVerticalAnimator> m_animator;
  Ref<engine::CanvasGroup> m_activatedButtonGroup;
  Ref<engine::CanvasGroup> m_actualButtonCanvasGroup;  // takes the touches
  Ref<Image> m_icon;
};

// The strip behind the menu's entries, as wide as they need.
class InteractionSlider : public Component {
 public:
  void Show(int itemsCount, std::string_view text);
  void Hide() { m_targetSize = m_baseSize; }

  void OnEnable() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = InteractionSlider;
    field(Names<&T::m_rectTransform, &T::m_baseSize, &T::m_baseOffset, &T::m_itemSize, &T::m_slideSpeed,
                &T::m_currentInteractionText>);
  }

 private:
  void SetWidth(float width);

  Ref<engine::UiRect> m_rectTransform;
  float m_baseSize = 180, m_baseOffset = 32, m_itemSize = 100, m_slideSpeed = 10;
  Ref<Text> m_currentInteractionText;
  float m_targetSize = 180;
};

// An entry of the menu. In the first list, it stands for a thing or person near the player.
class InteractionView : public Component {
 public:
  Event<const Interaction&> InteractionClicked;

  // An entry that leads back moves to the front of the list.
  virtual void Show(const Interaction& interaction, Ref<Sprite> defaultIcon);
  void Hide() { Object().SetActive(false); }
  void OnClick() { InteractionClicked.Raise(Interaction(m_interaction)); }

  static void Fields(auto&& field) {
    field(Names<&InteractionView::m_text, &InteractionView::m_icon, &InteractionView::OnClick>);
  }

 private:
  Ref<Text> m_text;
  Ref<Image> m_icon;
  Interaction m_interaction;
};

// An entry for something that the player can do with a thing or person.
class NestedInteractionView final : public InteractionView {
 public:
  void AnimateUp();
  void AnimateDown();

  static void Fields(auto&& field) {
    InteractionView::Fields(field);
    field(Names<&NestedInteractionView::m_iconAnimator>);
  }

 private:
  Ref<IconVerticalAnimator> m_iconAnimator;
};

class InteractionMenu : public UICanvasGroupBase {
 public:
  bool Active() const { return m_active; }
  void SetActive(bool active, Action finished = {});
  InteractionSlider& Slider() const { return *m_slider; }

  void OnStart() override;
  static void Fields(auto&& field) {
    UICanvasGroupBase::Fields(field);
    field(Names<&InteractionMenu::m_fadeSpeed, &InteractionMenu::m_slider>);
  }

 private:
  float m_fadeSpeed = 3;
  Ref<InteractionSlider> m_slider;
  bool m_active = false;
};

}  // namespace game
