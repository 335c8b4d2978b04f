#pragma once
#include <optional>
#include <string>

#include "game/gui/IInventoryScreen.h"
#include "game/screens/SocialSignIn.h"
#include "game/screens/profile/AvatarDialog.h"
#include "game/screens/profile/StatsPresenter.h"

namespace engine {
class InputField;
}

namespace game {

class InventoryPlayerView;
class InventoryPlayerViewNavigator;

// The player's own page: name, picture, and what one has done so far.
class ProfileScreen final : public InventoryScreen, public IInventoryPlayerViewOperator {
 public:
  Event<Ref<Sprite>> AvatarChanged;
  Event<const std::string&> NicknameChanged;

  bool ShowPlayerCanvas() const override { return true; }
  void SetCameraController(InventoryCameraController&) override;

  void OnNameEditEnd();
  void OnAvatarButtonPressed();
  void OnOkButtonPressed();
  void OnFacebookButtonPressed() { m_signIn->LogInOrOut(); }

  void OnStart() override;
  void Close() override;
  bool OnAndroidBackButton() override;  // closes the pictures first
  void OnDestroy() override;

  static void Fields(auto&& field) {
    using T = ProfileScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_facebookButtonText, &T::m_facebookButtonImage, &T::m_avatarImage, &T::m_nameInputField,
                &T::m_statsPresenterSettings, &T::m_avatarDialogSettings, &T::m_cameraOffset, &T::m_viewNavigator>);
    field(Names<&T::OnNameEditEnd, &T::OnAvatarButtonPressed, &T::OnOkButtonPressed, &T::OnFacebookButtonPressed>);
  }

 private:
  Ref<Text> m_facebookButtonText;
  Ref<Image> m_facebookButtonImage, m_avatarImage;
  Ref<InputField> m_nameInputField;
  StatsPresenter::Settings m_statsPresenterSettings;
  AvatarDialog::Settings m_avatarDialogSettings;
  Vec3 m_cameraOffset{1, 0, 0};
  Ref<InventoryPlayerViewNavigator> m_viewNavigator;

  Ref<InventoryPlayerView> m_player3dView;
  std::optional<AvatarDialog> m_avatarDialog;
  std::optional<SocialSignIn> m_signIn;
};

}  // namespace game
