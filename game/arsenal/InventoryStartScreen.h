#pragma once
#include <string>

#include "game/arsenal/slots/WeaponSlotsWidget.h"
#include "game/gui/IInventoryScreen.h"

namespace engine {
class Image;
class Text;
class UiRect;
struct Button;
}  // namespace engine

namespace game {

class InventoryPlayerViewNavigator;
struct ActiveAbility;

// Shows what the player takes into the next battle: weapons, ability, looks.
class InventoryStartScreen : public InventoryScreen, public IInventoryPlayerViewOperator {
 public:
  bool ShowPlayerCanvas() const override { return true; }
  void SetCameraController(InventoryCameraController&) override;

  void OnSwapWeaponButtonPressed();
  void OnCharacterEditorButtonPressed();
  void OnAbilityCardPressed(bool instant);  // instant: the card doesn't fly to the middle before the dialog opens

  void AnimateClose(Action done) override;
  void OnStart() override;

  static void Fields(auto&& field) {
    using T = InventoryStartScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_weaponSlots, &T::m_switchHandsButton, &T::m_abilityCardImage, &T::m_abilityName, &T::m_fireObject,
                &T::m_viewNavigator, &T::OnSwapWeaponButtonPressed, &T::OnCharacterEditorButtonPressed,
                &T::OnAbilityCardPressed, &T::m_cardsBgTransform, &T::m_cardsTextureTransform, &T::m_cardsButton,
                &T::m_targetCardTextureSize, &T::m_cardMovingDuration>);
  }

 protected:
  void OnOpened() override;

 private:
  struct CardPlace {
    Vec2 position, size;
  };

  void OnSlotPressed(int slot);
  void ShowAbility(Ref<ActiveAbility> ability);
  void ShowAbilityDialog();
  Routine MoveCard(CardPlace target, Action done);
  void LetSwap();

  Ref<WeaponSlotsWidget> m_weaponSlots;
  Ref<Button> m_switchHandsButton;
  Ref<Image> m_abilityCardImage;
  Ref<Text> m_abilityName;
  Ref<UiRect> m_cardsBgTransform;  // the place of the ability's card
  Ref<UiRect> m_cardsTextureTransform;
  Ref<Button> m_cardsButton;
  Vec2 m_targetCardTextureSize{0};    // the card's size in the middle of the screen
  Vec2 m_defaultCardSize{0};          // the card's size in its place
  float m_cardMovingDuration = 0.3f;  // seconds
  RoutineHandle m_opening;            // opens the dialog with all cards
  Ref<SceneObject> m_fireObject;
  Ref<InventoryPlayerViewNavigator> m_viewNavigator;
};

}  // namespace game
