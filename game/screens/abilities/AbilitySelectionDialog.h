#pragma once
#include <string>

#include "game/gui/IInventoryScreen.h"

namespace engine {
class Text;
}

namespace game {

class AbilityCardCarousel;
class CustomHorizontalScroller;
class SpecialButton;
struct ActiveAbility;

// Where one chooses the ability for the next battle.
class AbilitySelectionDialog final : public InventoryScreen {
 public:
  void Init(Ref<ActiveAbility> selectedAbility, bool showCarousel);  // selectedAbility: the equipped one
  void UpdateView(Ref<ActiveAbility>);                               // turns the ring to this ability
  // The ability in front; once the dialog has closed: the equipped one.
  Ref<ActiveAbility> SelectedAbility() const { return m_selectedAbility; }

  bool CoversBattleButton() const override { return true; }
  void Close() override;  // the dialog closes once the cards have left
  void Dispose() override;
  void OnDestroy() override { Leave(); }

  static void Fields(auto&& field) {
    using T = AbilitySelectionDialog;
    InventoryScreen::Fields(field);
    field(Names<&T::m_carouselPrefab, &T::m_scrollRect, &T::m_renderTextureTransform, &T::m_applyButton, &T::m_whyNot,
                &T::OnApplyButtonPressed>);
  }

 private:
  Routine WaitForCards();
  Routine CloseAfterCards();
  void OnSelectedCardChanged(Ref<ActiveAbility>);
  void OnApplyButtonPressed();
  void Leave();

  Ref<SceneObject> m_carouselPrefab;
  Ref<Text> m_whyNot;  // tells why m_applyButton is missing, in its place
  Ref<CustomHorizontalScroller> m_scrollRect;
  Ref<engine::UiRect> m_renderTextureTransform;
  Ref<SpecialButton> m_applyButton;
  Ref<ActiveAbility> m_selectedAbility;
  Ref<AbilityCardCarousel> m_carousel;
  bool m_isLeaving = false;
};

}  // namespace game
