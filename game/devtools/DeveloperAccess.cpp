#include "game/devtools/DeveloperAccess.h"

#include "engine/assets/Record.h"
#include "game/devtools/SettingsScreen.h"
#include "game/foundation/TheGame.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"

namespace game {

bool AreDeveloperToolsAllowed() {
  const Ref<IGameModel> model = TheGame::ioc().getClass<IGameModel>();
  return model && model->Player().Adm() >= PlayerState::AdminAccess::Admin;
}

namespace {

// The button in the player's settings that opens the developers' ones. Only developers see it.
class DeveloperButton final : public Component {
 public:
  void OnEnable() override { Object().SetActive(AreDeveloperToolsAllowed()); }
  void Open() {
    if (AreDeveloperToolsAllowed()) {
      Gui().Show<SettingsScreen>();
    }
  }
  static void Fields(auto&& field) { field(Names<&DeveloperButton::Open>); }
};
const Registered<DeveloperButton> registered;

}  // namespace
}  // namespace game
