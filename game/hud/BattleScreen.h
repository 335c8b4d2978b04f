#pragma once
#include "game/gui/GuiController.h"
#include "game/gui/IBattleScreen.h"
#include "game/input/BattleControls.h"
#include "game/player/PlayerEvents.h"

namespace game {

class ReloadingBarController;
class TableScoreController;
struct IWeaponController;

// The battle's screen. Its widgets listen to the player by themselves; the screen only decides which buttons are there.
class BattleScreen final : public GuiController, public IBattleScreen {
 public:
  void Init(IGamePlayerController& localPlayer);  // call it once, right after Show
  void ActivateBattleControlls(bool value);
  const UIBattleControllsContainer& Container() const { return m_controls; }
  Ref<Canvas> ScreenCanvas() const override { return m_screenCanvas; }

  void OnCreate() override;
  bool OnAndroidBackButton() override;
  void OnHide(bool hidden) override { m_screenCanvas->Enable(!hidden); }
  void OnFrame() override;
  void Dispose() override;
  void ShowPause();
  void ShowTable();

  static void Fields(auto&& field) {
    using T = BattleScreen;
    GuiController::Fields(field);
    field(Names<&T::m_controls, &T::m_screenCanvas, &T::m_canvasBattleControlls, &T::m_throughOwnEyes,
                &T::m_reloadingBars, &T::ShowPause, &T::ShowTable>);
  }

 private:
  void OnSettingsChanged();
  void OnWeaponSelectionStarted(IWeaponController& weapon);
  void OnWeaponSelected(IWeaponController& weapon);
  void OnMeleeAvaliableStateChanged(bool available);
  void OnLocalPlayerBecomesDead(const PlayerDeathEventData& death);
  void Live(bool lives);

  UIBattleControllsContainer m_controls;
  Ref<Canvas> m_screenCanvas, m_canvasBattleControlls;
  std::vector<Ref<CanvasGroup>> m_throughOwnEyes;  // signs over the scene, hidden while the player is dead
  Ref<IGamePlayerController> m_localPlayer;
  Ref<TableScoreController> m_table;
  std::vector<Ref<ReloadingBarController>> m_reloadingBars;  // show how the gun in hand is reloaded
};

}  // namespace game
