#include "game/lobby/LobbyScreen.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "engine/net/Http.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/arsenal/InventoryStartScreen.h"
#include "game/arsenal/WeaponArsenalScreen.h"
#include "game/data/Config.h"
#include "game/data/IconContainers.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/Presenters.h"
#include "game/gui/buttons/SpecialButton.h"
#include "game/gui/widgets/PageModel.h"
#include "game/input/Joystick.h"
#include "game/lobby/interaction/InteractionPanel.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/weapons/IWeaponUpgrades.h"
#include "game/screens/profile/ChangeNameDialog.h"
#include "game/session/IConnectionController.h"

namespace game {

void LobbyScreen::OnCreate() {
  GuiController::OnCreate();
  Profile().OnAvatarChanged += {this, &LobbyScreen::ChangeAvatar};
  ChangeAvatar(Profile().AvatarIndex());
  m_interactionPanel->InteractionMenuStateChanged += {this, &LobbyScreen::OnInteractionPanelStateChanged};
  Profile().OnNameChanged += {this, &LobbyScreen::UpdatePlayerName};
  m_buttonAvatar->clicked += ShowProfile;
  m_buttonSettings->clicked += ShowSettings;
  Broadcaster::On<UIPageStateChanged>() += {this, &LobbyScreen::OnPageChanged};
  ControllersManager::Instance().AddController(this);
}

void LobbyScreen::OnStart() {
  UpdatePlayerName(Profile().Name());
  UpdatePlayerData();
  Profile().OnDynamicInfoChanged += {this, &LobbyScreen::UpdatePlayerData};
  Profile().OnPlayerResoucesChanged += {this, &LobbyScreen::ShowWhatCanBeBought};
  ShowWhatCanBeBought();
  m_labelStatistic->text.clear();
  m_photonRoomText->text.clear();
}

void LobbyScreen::ChangeAvatar(int index) { m_avatarImage->sprite = m_avatars->At(index); }

void LobbyScreen::UpdatePlayerName(const std::string& nickname) { m_nickNameText->text = nickname; }

void LobbyScreen::UpdatePlayerData() {
  const PlayerDynamicInfo& info = Profile().PlayerDynamicInfo();
  m_hpText->text = ToText(info.Health);
  m_armorText->text = ToText(info.Armor);
  const RemoteTierConfig* tier = FindBy(Model().GameConfig().tiers, info.Level, &RemoteTierConfig::id);
  if (tier) m_divisionImage->sprite = m_levelIconsContainer->GetDivisionSprite(tier->battle_bucket);
}

void LobbyScreen::ShowWhatCanBeBought() {
  m_canBuyWeapon->SetActive(std::ranges::any_of(
      Upgrades().WeaponProgress(), [](const auto& step) { return !step->Finished() && step->CanBePurchased(); }));
}

void LobbyScreen::OnInteractionPanelStateChanged(bool open) {
  for (const Ref<engine::CanvasGroup>& group : m_groupsToHide) {
    group->blocksTouches = !open;
    group->SetAlpha(open ? 0 : 1);
  }
}

// Opens the screen of a page that the player has chosen at a thing in the lobby's hall.
void LobbyScreen::OnPageChanged(const UIPageStateChanged& change) {
  if (!change.isShown) return;
  if (change.page.Type() == PageType::CharacterEditor) OpenCharacterEditor();
  if (change.page.Type() == PageType::Armory) OpenArsenal();
}

void LobbyScreen::OpenCharacterEditor() {
  OpenFromGear([](InventoryStartScreen& gear) { gear.OnCharacterEditorButtonPressed(); });
}
void LobbyScreen::OpenArsenal() {
  OpenFromGear([this](InventoryStartScreen&) { GuiManager().Show<WeaponArsenalScreen>()->Init(); });
}
void LobbyScreen::OpenAbilityDialog() {
  OpenFromGear([](InventoryStartScreen& gear) { gear.OnAbilityCardPressed(/*instant=*/true); });
}

void LobbyScreen::OpenNameDialog() {
  GuiManager()
      .Show<ChangeNameDialog>(game::DisplayMode::Dialog)
      ->SetEnvironment(Profile().Name(),
                       [](const std::string& name) { FindController<IConnectionController>()->SetNickName(name); });
}

// Opens a screen in front of the gear's screen. Both close together, so that one comes back to the lobby.
void LobbyScreen::OpenFromGear(const std::function<void(InventoryStartScreen&)>& open) {
  const auto gear = FindController<IInventoryPlayerView>()->Init<InventoryStartScreen>();
  open(*gear);
  const Ref<GuiControllerBase> opened = GuiManager().GetStackLast(DisplayMode::DialogAddFront);
  dynamic_cast<GuiController&>(*opened).OnClose += {gear.Get(), &GuiController::CloseImmediate};
}

void LobbyScreen::SendEmail() const {
  const std::string subject =
      Format("[{0}] - Feedback UID | [{1}] - AppVersion", Profile().Id(), Config::Instance().Version);
  const std::string address = Locale::TryGet("support_email_to");
  GuiManager().ShowAlert(address);  // in case there is no mail program
  Device::Current().Open(Format("mailto:{0}?subject={1}&body={2}&attach={3}", address, UrlEncode(subject),
                                UrlEncode(Locale::TryGet("support_email_body")),
                                UrlEncode(CinderLog::CompressLogs().string())));
}

void LobbyScreen::OnBattlePassButtonPressed() { GuiManager().Show("BattlePassScreen"); }

bool LobbyScreen::OnAndroidBackButton() {
  return m_interactionPanel->CloseMenu() || GuiController::OnAndroidBackButton();
}

static const Registered<LobbyScreen> registered;

}  // namespace game
