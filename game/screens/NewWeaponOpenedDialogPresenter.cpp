#include "game/battle/EndBattleScene.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/gui/GuiController.h"
#include "game/gui/Presenters.h"
#include "game/lobby/LobbyScreen.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/screens/LevelUpScreen.h"
#include "game/screens/RewardScreen.h"

namespace game {
namespace {

// Shows a reward and a new level in the lobby, if the connection broke before the player saw them after the battle.
class NewWeaponOpenedDialogPresenter final : public Tracked, public INewWeaponOpenedDialogPresenter {
 public:
  explicit NewWeaponOpenedDialogPresenter(Ref<IGuiManager> guiManager) : m_guiManager(guiManager) {
    guiManager->OnGuiStackChanged += {this, &NewWeaponOpenedDialogPresenter::OnGuiStackChanged};
  }

  void Show() override {
    const Ref<BattleFinishedData> untold = EndBattleScene::LastBattleFinishedData();
    if (untold && untold->MatchReward) {  // RewardScreen itself opens LevelUpScreen afterwards
      m_guiManager->TryGetOrCreate<RewardScreen>();
      return;
    }
    if (Profile().PlayerDynamicInfo().Level > ToldLevel()) m_guiManager->Show(Screen);
  }

 private:
  static constexpr std::string_view Screen = "LevelUpScreen", Lobby = "LobbyScreen";

  void OnGuiStackChanged(GuiControllerBase&, bool) {
    // Stores a new player's level before the first battle: else a level gained there isn't shown.
    const bool isNew = ToldLevel() == 0;
    if (isNew || m_guiManager->LastOpenedGui() == Screen) KeepToldLevel();
    if (m_guiManager->LastOpenedGui() != Lobby) return;
    OnMainThread::Call([self = Ref(this)] {  // once all of the lobby is open, unless it has closed by then
      if (self && self->m_guiManager->TryGet<LobbyScreen>()) self->Show();
    });
  }

  Ref<IGuiManager> m_guiManager;
};

}  // namespace

void GuiPresentersInitializer(IIoC& services) {
  MatchPendingScreenPresenterInit(services);
  services.Register<INewWeaponOpenedDialogPresenter, NewWeaponOpenedDialogPresenter, IGuiManager>();
}

}  // namespace game
