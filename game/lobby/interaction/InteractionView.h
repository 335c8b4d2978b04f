#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "game/lobby/interaction/Interaction.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

class IconVerticalAnimator;

// Something in the menu that one can do something with.
class InteractionView : public Component {
 public:
  Event<const Interaction&> InteractionClicked;

  // The way back comes first among its siblings.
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

// What one can do with it.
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

}  // namespace game
