#include "game/lobby/LobbyScreen.h"

#include <algorithm>

#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/data/IconContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/Presenters.h"
#include "game/input/Joystick.h"
#include "game/lobby/interaction/InteractionPanel.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/tutorial/SpecialButton.h"

namespace game {
namespace {

IGameModel& Model() { return *TheGame::ioc().getClass<IGameModel>(); }

}  // namespace

void LobbyScreen::OnCreate() {
  GuiController::OnCreate();
  Model().Player().OnAvatarChanged += {this, &LobbyScreen::ChangeAvatar};
  ChangeAvatar(Model().Player().AvatarIndex());
  m_interactionPanel->InteractionMenuStateChanged += {this, &LobbyScreen::OnInteractionPanelStateChanged};
  m_buttonSettings->clicked += {this, [] { IoCHelper::instantiate<SettingsPresenter, IGuiManager>()->Show(); }};
  ControllersManager::Instance().AddController(this);
}

void LobbyScreen::OnStart() {
  GuiController::OnStart();
  UpdatePlayerName(Model().Player().Name());
  UpdatePlayerData();
  m_labelStatistic->text.clear();
  m_photonRoomText->text.clear();
}

void LobbyScreen::ChangeAvatar(int index) { m_avatarImage->sprite = m_avatars->At(index); }

void LobbyScreen::UpdatePlayerName(std::string_view nickname) { m_nickNameText->text = nickname; }

void LobbyScreen::UpdatePlayerData() {
  const PlayerDynamicInfo& info = Model().Player().PlayerDynamicInfo();
  m_hpText->text = ToText(info.Health);
  m_armorText->text = ToText(info.Armor);
  const auto& tiers = Model().GameConfig().tiers;
  const auto tier = std::ranges::find(tiers, info.Level, [](const auto& row) { return row.id; });
  if (tier != tiers.end()) m_divisionImage->sprite = m_levelIconsContainer->GetDivisionSprite(tier->battle_bucket);
}

void LobbyScreen::OnInteractionPanelStateChanged(bool open) {
  for (const Ref<engine::CanvasGroup>& group : m_groupsToHide) {
    group->blocksTouches = !open;
    group->SetAlpha(open ? 0 : 1);
  }
}

void LobbyScreen::OnDestroy() { ControllersManager::Instance().RemoveController(this); }

static const Registered<LobbyScreen> registered;

}  // namespace game
