#include <functional>
#include <optional>
#include <string>

#include "engine/core/PlainText.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/IInventoryScreen.h"
#include "game/input/cameras/InventoryCameraController.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/lobby/preview/InventoryPlayerViewNavigator.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/Request.h"
#include "game/meta/server/ServerEvents.h"
#include "game/presentation/skin/ISkinsSceneController.h"
#include "game/screens/character/EditorScreenItem.h"
#include "game/session/IConnectionController.h"
#include "game/session/match/IMatchController.h"
#include "game/tutorial/ITutorialManager.h"

namespace game {
namespace {

IConnectionController& Connection() { return *FindController<IConnectionController>(); }

// What a new player sees instead of the lobby. They choose a face and a name, and go straight into the first battle.
class FirstLoginScreen final : public InventoryScreen, public IInventoryPlayerViewOperator {
 public:
  bool ShowPlayerCanvas() const override { return true; }
  void SetCameraController(InventoryCameraController& camera) override { m_viewNavigator->cameraController = camera; }

  // Clears the name that the player was given. It comes back if no other is written.
  void OnNamePressed() {
    if (m_nameInputField->text == m_givenName) m_nameInputField->text.clear();
    m_nameInputField->Focus(true);
  }

  void OnStart() override {
    m_player3dView = FindController<InventoryPlayerView>();
    m_player3dView->SetAdditiveOffset(*this, m_cameraOffset);
    m_currentItemsCollection.emplace(*m_contentLayout);
    m_currentBodyType = Profile().SkinConfiguration().Type;
    m_firstStep = Profile().TutorialStep();
    RebuildItemsList();

    m_bodyTypeToggle->SetQuietly(m_currentBodyType == BodyType::HumanMale);
    m_nameInputField->text = m_givenName = Connection().NickName();
    m_nameInputField->characterLimit = Model().GameConfig().userNameMaxLength;

    m_bodyTypeToggle->changed += {this, &FirstLoginScreen::OnBodyTypeToggleChanged};
    m_nameInputField->ended += {this, &FirstLoginScreen::OnEndEditName};
    m_applyButton->clicked += {this, &FirstLoginScreen::OnApplyButtonPressed};
    Broadcaster::On<PlayerUpdatedByServer>() += {this, &FirstLoginScreen::OnPlayerUpdatedBySever};
  }
  void OnDisable() override {
    if (m_player3dView) m_player3dView->ResetAdditiveOffset(*this);
  }
  bool OnAndroidBackButton() override { return false; }  // there is no way back

  static void Fields(auto&& field) {
    using T = FirstLoginScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_bodyTypeToggle, &T::m_applyButton, &T::m_nameInputField, &T::m_viewNavigator, &T::m_cameraOffset,
                &T::m_contentLayout, &T::OnNamePressed>);
  }

 private:
  void RebuildItemsList() {
    const auto skins = FindController<ISkinsSceneController>()->GetSkinContainer(m_currentBodyType);
    const auto heads = skins->GetCollectionByBodyPart(BodyPart::Head);
    m_currentItemsCollection->Show(heads, *heads.front(), {this, &FirstLoginScreen::OnBodyPartItemSelected});
  }
  void OnBodyPartItemSelected(const std::string& id) {
    Change([&](PlayerSkinController& skin) { skin.SetBodyPart(BodyPart::Head, id); });
    m_currentItemsCollection->Select(id);
  }
  void OnBodyTypeToggleChanged(bool isMale) {
    const BodyType type = isMale ? BodyType::HumanMale : BodyType::HumanFemale;
    if (std::exchange(m_currentBodyType, type) == type) return;
    RebuildItemsList();
    Change([&](PlayerSkinController& skin) { skin.SetBodyType(type); });
    m_player3dView->UpdateWeapon({});
  }
  // Shows the new look at once, without waiting for the server's answer.
  void Change(const std::function<void(PlayerSkinController&)>& choose) {
    PlayerSkinController& skin = m_player3dView->SkinController();
    const PlayerAppearance old = skin.Configuration();
    choose(skin);
    SendAppearance(old, skin.Configuration());
    m_player3dView->UpdateSkin(/*resetConfiguration=*/false);
  }
  void OnEndEditName(std::string name) {
    if (IsBlank(name)) {
      m_nameInputField->text = Connection().NickName();
      return;
    }
    Connection().SetNickName(name);
    ClientServerController::Request().Player_Update(ClientServerCommands::player_set_name, name);
  }
  void OnPlayerUpdatedBySever() {
    if (m_player3dView) m_currentItemsCollection->Select(m_player3dView->SkinController().Configuration().HeadId);
  }
  // A player who has stopped the search for a battle may press again, but that is no further step of the tutorial.
  void OnApplyButtonPressed() {
    if (Profile().TutorialStep() == m_firstStep) {
      TheGame::ioc().getClass<ITutorialManager>()->TryIncreaseTutorialStep();
    }
    BattleMatchMaker& matches = Matches();
    if (!matches.Matching()) matches.TryStart();
  }

  Ref<Toggle> m_bodyTypeToggle;
  Ref<Button> m_applyButton;
  Ref<InputField> m_nameInputField;
  Ref<InventoryPlayerViewNavigator> m_viewNavigator;
  Vec3 m_cameraOffset{0.45f, 0, 0};
  Ref<CarouselVerticalScroller> m_contentLayout;

  Ref<InventoryPlayerView> m_player3dView;
  BodyType m_currentBodyType = BodyType::Unknown;
  std::optional<EditorScreenItems> m_currentItemsCollection;
  std::string m_givenName;
  int m_firstStep = 0;  // the tutorial's step when the screen opened
};
const Registered<FirstLoginScreen> registered;

}  // namespace
}  // namespace game
