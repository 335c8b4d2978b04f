#pragma once
#include <optional>
#include <string>

#include "game/gui/IInventoryScreen.h"
#include "game/screens/character/EditorScreenItem.h"

namespace engine {
class InputField;
class Toggle;
struct Button;
}  // namespace engine

namespace game {

class InventoryPlayerView;
class InventoryPlayerViewNavigator;

// What a new player sees instead of the lobby: who am I? From here one goes straight into the first battle.
class FirstLoginScreen final : public InventoryScreen, public IInventoryPlayerViewOperator {
 public:
  bool ShowPlayerCanvas() const override { return true; }
  void SetCameraController(InventoryCameraController&) override;

  void OnNamePressed();

  void OnStart() override;
  void OnDisable() override;
  bool OnAndroidBackButton() override { return false; }  // there is no way back

  static void Fields(auto&& field) {
    using T = FirstLoginScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_bodyTypeToggle, &T::m_applyButton, &T::m_nameInputField, &T::m_viewNavigator, &T::m_cameraOffset,
                &T::m_editorItemReference, &T::OnNamePressed>);
  }

 private:
  void RebuildItemsList();
  void OnBodyPartItemSelected(const std::string& id);
  void OnBodyTypeToggleChanged(bool isMale);
  void OnEndEditName(std::string);
  void OnPlayerUpdatedBySever();
  void OnApplyButtonPressed();

  Ref<Toggle> m_bodyTypeToggle;
  Ref<Button> m_applyButton;
  Ref<InputField> m_nameInputField;
  Ref<InventoryPlayerViewNavigator> m_viewNavigator;
  Vec3 m_cameraOffset{0.45f, 0, 0};
  Ref<EditorScreenItem> m_editorItemReference;

  Ref<InventoryPlayerView> m_player3dView;
  BodyType m_currentBodyType = BodyType::Unknown;
  std::optional<EditorScreenItems> m_currentItemsCollection;
  int m_firstStep = 0;  // of the tutorial, as the screen opened
};

}  // namespace game
