#include "game/foundation/ServiceTables.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/gui/GuiController.h"
#include "game/gui/Presenters.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/screens/LevelUpScreen.h"

namespace game {
namespace {

std::string Key() { return "ToldLevel_" + Profile().Id(); }

// A new level is told after the battle. When the connection broke there, it is told in the lobby.
class NewWeaponOpenedDialogPresenter final : public Tracked, public INewWeaponOpenedDialogPresenter {
 public:
  explicit NewWeaponOpenedDialogPresenter(Ref<IGuiManager> guiManager) : m_guiManager(guiManager) {
    guiManager->OnGuiStackChanged += {this, &NewWeaponOpenedDialogPresenter::OnGuiStackChanged};
  }

  void Show() override {
    if (Level() > ToldLevel()) m_guiManager->Show(Screen);
  }

 private:
  static constexpr std::string_view Screen = "LevelUpScreen", Lobby = "LobbyScreen";

  void OnGuiStackChanged(GuiControllerBase&, bool) {
    const bool isNew = ToldLevel() == 0;  // the first battle comes before the first lobby
    if (isNew || m_guiManager->LastOpenedGui() == Screen) KeepLevel();
    if (m_guiManager->LastOpenedGui() != Lobby) return;
    OnMainThread::Call([self = Ref(this)] {  // once all of the lobby is open
      if (self) self->Show();
    });
  }

  static int Level() { return Profile().PlayerDynamicInfo().Level; }
  static void KeepLevel() { PlayerPrefsWrapper::SetInt(Key(), Level()); }

  Ref<IGuiManager> m_guiManager;
};

}  // namespace

int ToldLevel() { return PlayerPrefsWrapper::GetInt(Key(), /*otherwise=*/0); }

void GuiPresentersInitializer(IIoC& services) {
  MatchPendingScreenPresenterInit(services);
  services.Register<INewWeaponOpenedDialogPresenter, NewWeaponOpenedDialogPresenter, IGuiManager>();
}

}  // namespace game
