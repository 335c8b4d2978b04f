#include "game/screens/profile/ProfileScreen.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/ControllersManager.h"
#include "game/gui/Presenters.h"
#include "game/input/cameras/InventoryCameraController.h"
#include "game/lobby/LobbyFooter.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/lobby/preview/InventoryPlayerViewNavigator.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/Request.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

void ShowLobby(bool shown) {
  if (const auto lobby = Gui().TryGet<LobbyScreen>()) lobby->Hide(!shown);
  const Ref<LobbyFooter> footer = Gui().TryGet<LobbyFooter>();
  if (!footer) return;
  footer->SetActiveRightGroup(shown);
  footer->SetHeaderVisible(shown);
}

}  // namespace

void ProfileScreen::SetCameraController(InventoryCameraController& camera) {
  m_viewNavigator->cameraController = camera;
}

void ProfileScreen::OnStart() {
  StatsPresenter::Show(m_statsPresenterSettings, Profile());
  m_avatarDialog.emplace(m_avatarDialogSettings);
  m_avatarImage->sprite = m_avatarDialog->AvatarSprite();
  m_signIn.emplace(m_facebookButtonImage, m_facebookButtonText);
  m_nameInputField->characterLimit = Model().GameConfig().userNameMaxLength;
  m_nameInputField->text = Profile().Name();
  m_player3dView = FindController<InventoryPlayerView>();
  m_player3dView->SetAdditiveOffset(*this, m_cameraOffset);
}

void ProfileScreen::OnNameEditEnd() {
  const std::string name = m_nameInputField->text;
  if (name.empty()) {
    m_nameInputField->text = Profile().Name();
    return;
  }
  FindController<IConnectionController>()->SetNickName(name);
  ClientServerController::Request().Player_Update(ClientServerCommands::player_set_name, name);
  NicknameChanged.Raise(name);
}

void ProfileScreen::OnAvatarButtonPressed() {
  m_avatarDialog->Reset();
  m_avatarDialog->Open();
}

void ProfileScreen::OnOkButtonPressed() {
  m_avatarDialog->Save();
  m_avatarImage->sprite = m_avatarDialog->AvatarSprite();
  AvatarChanged.Raise(m_avatarDialog->AvatarSprite());
}

void ProfileScreen::Close() {
  if (m_avatarDialog) m_avatarDialog->Close();
  GuiController::Close();
}

bool ProfileScreen::OnAndroidBackButton() {
  if (!m_avatarDialog || !m_avatarDialog->IsOpened()) return GuiController::OnAndroidBackButton();
  m_avatarDialog->Close();
  return true;
}

void ProfileScreen::OnDestroy() {
  if (!m_player3dView) return;
  m_player3dView->ResetAdditiveOffset(*this);
  m_player3dView->ResetCamera();
}

void ShowProfile() {
  const auto player = FindController<InventoryPlayerView>();
  player->ResetCamera();
  const Ref<ProfileScreen> screen = player->Init<ProfileScreen>();
  ShowLobby(false);
  screen->OnClosed += {&Gui(), [] { ShowLobby(true); }};
}

static const Registered<ProfileScreen> registered;

}  // namespace game
