// Parts of the game that have no object yet. Each definition here is weak: it gives way to the real one as soon as
// that is linked, and its line can go then.
#include "engine/core/Engine.h"
#include "game/lobby/LobbyFooter.h"
#include "game/player/PlayerStateController.h"
#include "game/startup/ServiceTables.h"
#include "game/startup/StartupHooks.h"
#include "game/weapons/IWeaponFactory.h"

#define COMING [[gnu::weak]]

namespace game {
COMING void TryPaintWeaponGameObject(Ref<WeaponSkinContainer>, SceneObject&, std::string_view) {}

COMING void LobbyFooter::Init(Ref<IConnectionController>) {}
COMING PlayerStateController::PlayerState PlayerStateController::CurrentState() const { return PlayerState::Idle; }

COMING void GuiPresentersInitializer(IIoC&) {}
}  // namespace game
