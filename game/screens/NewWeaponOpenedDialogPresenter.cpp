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

// A reward and a new level are told after the battle. When the connection broke there, they are told in the lobby.
class NewWeaponOpenedDialogPresenter final : public Tracked, public INewWeaponOpenedDialogPresenter {
 public:
  explicit NewWeaponOpenedDialogPresenter(Ref<IGuiManager> guiManager) : m_guiManager(guiManager) {
    guiManager->OnGuiStackChanged += {this, &NewWeaponOpenedDialogPresenter::OnGuiStackChanged};
  }

  void Show() override {
    const Ref<BattleFinishedData> untold = EndBattleScene::LastBattleFinishedData();
    if (untold && untold->MatchReward) {  // the reward's screen leads on to the new level
      m_guiManager->TryGetOrCreate<RewardScreen>();
      return;
    }
    if (Profile().PlayerDynamicInfo().Level > ToldLevel()) m_guiManager->Show(Screen);
  }

 private:
  static constexpr std::string_view Screen = "LevelUpScreen", Lobby = "LobbyScreen";

  void OnGuiStackChanged(GuiControllerBase&, bool) {
    const bool isNew = ToldLevel() == 0;  // the first battle comes before the first lobby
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
