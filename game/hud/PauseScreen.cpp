#include "game/battle/IBattleModeController.h"
#include "game/data/texts/Locale.h"
#include "game/gui/Presenters.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

// The menu over a battle, which goes on meanwhile.
class PauseScreen final : public GuiController {
 public:
  void SettingsButtonPressed() { ShowSettings(); }
  void LobbyButtonPressed() {
    const Ref<SimpleDialog> question = GuiManager().Show<SimpleDialog>();
    question->InitYesNoDialog({.title = Locale::TryGet("error_title"), .text = Locale::TryGet("leave_battle_warning")});
    question->OnYesCallback += By(this, [question] {
      question->Close();
      const auto mode = FindController<IBattleModeController>();
      // Once the battle has ended, the screens of result and reward lead to the lobby.
      if (!mode || !mode->IsEndBattle()) ReturnToLobby();
    });
  }
  static void Fields(auto&& field) {
    GuiController::Fields(field);
    field(Names<&PauseScreen::SettingsButtonPressed, &PauseScreen::LobbyButtonPressed>);
  }
};
const Registered<PauseScreen> registered;

}  // namespace
}  // namespace game
