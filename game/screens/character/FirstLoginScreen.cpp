#include "game/screens/character/FirstLoginScreen.h"

#include "engine/core/PlainText.h"
#include "engine/ui/Widgets.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Bus.h"
#include "game/input/cameras/InventoryCameraController.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/lobby/preview/InventoryPlayerViewNavigator.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/Request.h"
#include "game/meta/server/ServerEvents.h"
#include "game/presentation/skin/ISkinsSceneController.h"
#include "game/session/IConnectionController.h"
#include "game/session/match/IMatchController.h"
#include "game/tutorial/ITutorialManager.h"

namespace game {
namespace {

IConnectionController& Connection() { return *FindController<IConnectionController>(); }

}  // namespace

void FirstLoginScreen::SetCameraController(InventoryCameraController& camera) {
  m_viewNavigator->cameraController = camera;
}

void FirstLoginScreen::OnStart() {
  m_player3dView = FindController<InventoryPlayerView>();
  m_player3dView->SetAdditiveOffset(*this, m_cameraOffset);
  m_currentItemsCollection.emplace(*m_editorItemReference);
  m_currentBodyType = Profile().SkinConfiguration().Type;
  m_firstStep = Profile().TutorialStep();
  RebuildItemsList();

  m_bodyTypeToggle->SetQuietly(m_currentBodyType == BodyType::HumanMale);
  m_nameInputField->text = Connection().NickName();
  m_nameInputField->characterLimit = Model().GameConfig().userNameMaxLength;

  m_bodyTypeToggle->changed += {this, &FirstLoginScreen::OnBodyTypeToggleChanged};
  m_nameInputField->ended += {this, &FirstLoginScreen::OnEndEditName};
  m_applyButton->clicked += {this, &FirstLoginScreen::OnApplyButtonPressed};
  Bus::On<ProfileUpdated>() += {this, &FirstLoginScreen::OnPlayerUpdatedBySever};
}

void FirstLoginScreen::OnDisable() {
  if (m_player3dView) m_player3dView->ResetAdditiveOffset(*this);
}

void FirstLoginScreen::RebuildItemsList() {
  const auto skins = FindController<ISkinsSceneController>()->GetSkinContainer(m_currentBodyType);
  m_currentItemsCollection->Show(skins->GetCollectionByBodyPart(BodyPart::Head),
                                 {this, &FirstLoginScreen::OnBodyPartItemSelected});
}

// The view keeps what was chosen; the server's answer brings the same.
void FirstLoginScreen::OnBodyPartItemSelected(const std::string& id) {
  PlayerSkinController& skin = m_player3dView->SkinController();
  const PlayerAppearance old = skin.Configuration();
  skin.SetBodyPart(BodyPart::Head, id);
  SendAppearance(old, skin.Configuration());
  m_player3dView->UpdateSkin(/*resetConfiguration=*/false);
  m_currentItemsCollection->Select(id);
}

void FirstLoginScreen::OnBodyTypeToggleChanged(bool isMale) {
  const BodyType type = isMale ? BodyType::HumanMale : BodyType::HumanFemale;
  if (std::exchange(m_currentBodyType, type) == type) return;
  RebuildItemsList();
  PlayerSkinController& skin = m_player3dView->SkinController();
  const PlayerAppearance old = skin.Configuration();
  skin.SetBodyType(type);
  SendAppearance(old, skin.Configuration());
  m_player3dView->UpdateSkin(/*resetConfiguration=*/false);
  m_player3dView->UpdateWeapon({});
}

void FirstLoginScreen::OnNamePressed() { m_nameInputField->Focus(true); }

void FirstLoginScreen::OnEndEditName(std::string name) {
  if (IsBlank(name)) {
    m_nameInputField->text = Connection().NickName();
    return;
  }
  Connection().SetNickName(name);
  ClientServerController::Request().Player_Update(ClientServerCommands::player_set_name, name);
}

void FirstLoginScreen::OnPlayerUpdatedBySever() {
  if (m_player3dView) m_currentItemsCollection->Select(m_player3dView->SkinController().Configuration().HeadId);
}

// Who stopped looking for a battle may press again. That is no further step.
void FirstLoginScreen::OnApplyButtonPressed() {
  if (Profile().TutorialStep() == m_firstStep) {
    TheGame::ioc().getClass<ITutorialManager>()->TryIncreaseTutorialStep();
  }
  BattleMatchMaker& matches = Matches();
  if (!matches.Matching()) matches.TryStart();
}

static const Registered<FirstLoginScreen> registered;

}  // namespace game
