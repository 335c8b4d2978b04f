// Parts that the program has no object for yet. Each definition here is weak: it gives way to the real one as soon as
// that is linked, and its line can go then.
#include "game/meta/PlayerState.h"
#include "game/startup/ServiceTables.h"
#include "game/startup/StartupHooks.h"

#define COMING [[gnu::weak]]

namespace game {
COMING void PhotonEventsManager::Init() {}
COMING bool PlayerState::Ifi() const { return false; }
COMING int PlayerState::TutorialStep() const { return 0; }

COMING void ClientStatusControllerInit(IIoC&) {}
COMING void MatchControllerInit(IIoC&) {}
COMING void IErrorListenerInitializer(IIoC&) {}
COMING void WeaponFactoryInit(IIoC&) {}
COMING void ClientSettingsInit(IIoC&) {}
COMING void SocialServices(IIoC&) {}
COMING void StreamingAssetsStorageServiceInitializer(IIoC&) {}
COMING void CoreServices(IIoC&) {}
COMING void BoughtWeaponStorageInit(IIoC&) {}
COMING void PlayerEquipmentInit(IIoC&) {}
COMING void TutorialManagerInit(IIoC&) {}
COMING void WeaponServerConfigsInit(IIoC&) {}
COMING void WeaponUpgradesInit(IIoC&) {}
COMING void AbilitiesDataInit(IIoC&) {}
COMING void GuiPresentersInitializer(IIoC&) {}
}  // namespace game
