#pragma once
#include <string_view>
#include "game/gui/UICanvasGroupBase.h"

namespace engine {
class Image;
class Text;
struct Sprite;
}  // namespace engine

namespace game {

class IconVerticalAnimator;

// The button that appears near something.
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
  Ref<engine::CanvasGroup> m_activatedButtonGroup, m_actualButtonCanvasGroup;  // the second takes the touches
  Ref<Image> m_icon;
};

// As wide as there are entries.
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
