#include "game/hud/BattleScreen.h"

#include "engine/input/Input.h"
#include "game/battle/BattleEvents.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/widgets/PageModel.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/death/PanelDeathScreen.h"
#include "game/hud/score/TableScoreController.h"
#include "game/hud/weapons/ReloadingBarController.h"
#include "game/input/Joystick.h"
#include "game/input/UIButtonController.h"
#include "game/player/IGamePlayerController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

void BattleScreen::OnCreate() {
  GuiController::OnCreate();
  m_screenCanvas->Enable(false);
  Broadcaster::On<SettingsChanged>() += {this, &BattleScreen::OnSettingsChanged};
  OnSettingsChanged();
  m_controls.buttonMelle->SetActiveButton(false);
}

void BattleScreen::Init(IGamePlayerController& localPlayer) {
  m_localPlayer = localPlayer;
  localPlayer.LocalPlayerRespawned += {this, [this] { Live(true); }};
  localPlayer.LocalPlayerStartDying += {this, [this] { Live(false); }};
  localPlayer.LocalPlayerBecomesDead += {this, &BattleScreen::OnLocalPlayerBecomesDead};
  const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
  weapons->MeleeAvaliableStateChanged += {this, &BattleScreen::OnMeleeAvaliableStateChanged};
  weapons->MainWeaponSelectionStarted += {this, &BattleScreen::OnWeaponSelectionStarted};
  weapons->MainWeaponSelected += {this, &BattleScreen::OnWeaponSelected};
  if (const Ref<IWeaponController> weapon = weapons->CurrentWeapon()) {
    OnWeaponSelectionStarted(*weapon);
    OnWeaponSelected(*weapon);
  }
  for (const Ref<IBattleWidget>& widget : Object().FindAllInChildren<IBattleWidget>(Which::All))
    widget->Init(localPlayer);
}

void BattleScreen::ActivateBattleControlls(bool value) { m_canvasBattleControlls->Enable(value); }

void BattleScreen::Live(bool lives) {
  ActivateBattleControlls(lives);
  for (const Ref<CanvasGroup>& group : m_throughOwnEyes) group->SetAlpha(lives ? 1 : 0);
}

bool BattleScreen::OnAndroidBackButton() {
  ShowPause();
  return true;
}

void BattleScreen::ShowPause() { GuiManager().Show("PauseScreen"); }

void BattleScreen::ShowTable() { GuiManager().TryGetOrCreate<TableScoreController>(DisplayMode::DialogAddFront); }

// Tab shows the score table while it is held, and the player plays on. In menus Tab marks what can be pressed.
void BattleScreen::OnFrame() {
  constexpr KeyCode Tab{9};
  if (Input::Current().WentDown(Tab) && !GuiManager().GetStackLast(DisplayMode::DialogAddFront))
    m_table = GuiManager().TryGetOrCreate<TableScoreController>(DisplayMode::Persistent);
  if (Input::Current().WentUp(Tab) && m_table) m_table->Close();
}

// Closes the score table, too: without this screen it would stay open when Tab goes up.
void BattleScreen::Dispose() {
  GuiController::Dispose();
  if (m_table) m_table->Close();
}

void BattleScreen::OnLocalPlayerBecomesDead(const PlayerDeathEventData& death) {
  // Closes open menus: the death screen would only hide them, and its menu button would open a second one. The
  // editor of controls stays open.
  Ref<GuiControllerBase> editor;
  GuiManager().CloseAll([&](GuiControllerBase& view) {
    const bool isEditor = NameOf(view) == "ButtonConfiguratorScreen";
    if (isEditor) editor = view;
    return view.InOwnCanvas() && !isEditor;
  });
  GuiManager().Show<PanelDeathScreen>(DisplayMode::DialogHideScreen)->Init(*m_localPlayer, death);
  if (editor) GuiManager().BringToFront(*editor);
}

void BattleScreen::OnSettingsChanged() {
  m_controls.buttonJump->SetActiveButton(SettingsModel::Instance().CurrentConfig().Jump > 0);
}

void BattleScreen::OnWeaponSelectionStarted(IWeaponController& weapon) {
  for (const Ref<ReloadingBarController>& bar : m_reloadingBars) bar->SetWeaponToObserve(weapon);
}

void BattleScreen::OnWeaponSelected(IWeaponController& weapon) {
  m_controls.buttonZoom->SetActiveButton(weapon.Preset().isAimAvailable);
}

void BattleScreen::OnMeleeAvaliableStateChanged(bool available) { m_controls.buttonMelle->SetActiveButton(available); }

static const Registered<BattleScreen> registered;

namespace {

// Opens the battle's screen for the local player, and hands its buttons to the controllers that need them.
class UIControlsController final : public BaseGameObject, public IBattleControls {
 public:
  const UIBattleControllsContainer& Container() const override { return m_battleScreen->Container(); }

  void OnCreate() override { Broadcaster::On<PlayerCreated>() += {this, &UIControlsController::OnPlayerCreated}; }

 private:
  void OnPlayerCreated(const PlayerCreated& created) {
    if (!created.player.IsCurrentPlayer() || m_battleScreen) return;
    m_player = created.player;
    m_player->OnPlayerControllerInitialized({this, &UIControlsController::Show});
  }
  void Show() {
    m_battleScreen = Gui().Show<BattleScreen>(DisplayMode::Screen);
    m_battleScreen->Init(*m_player);
    ControllersManager::Instance().AddController(this);
  }

  Ref<IGamePlayerController> m_player;
  Ref<BattleScreen> m_battleScreen;
};

const Registered<UIControlsController> registeredControls;

}  // namespace
}  // namespace game
