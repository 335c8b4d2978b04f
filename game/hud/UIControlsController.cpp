#include "game/battle/BattleEvents.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Bus.h"
#include "game/hud/BattleScreen.h"
#include "game/player/IGamePlayerController.h"

namespace game {
namespace {

// Opens the battle's screen for the local player, and tells whoever plays with its controls.
class UIControlsController final : public BaseGameObject, public IBattleControls {
 public:
  const UIBattleControllsContainer& Container() const override { return m_battleScreen->Container(); }

  void OnCreate() override { Bus::On<PlayerCreated>() += {this, &UIControlsController::OnPlayerCreated}; }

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

const Registered<UIControlsController> registered;

}  // namespace
}  // namespace game
