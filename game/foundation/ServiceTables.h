#pragma once
#include "game/foundation/TheGame.h"

namespace game {

// These functions register the services, in this order. Two also make a service at once:
// ClientStatusControllerInit its own, and CoreServices the game model.
void ClientStatusControllerInit(IIoC&);
void MatchControllerInit(IIoC&);
void IErrorListenerInitializer(IIoC&);
void DisconnectionDialogPresenterInit(IIoC&);  // called by IErrorListenerInitializer
void WeaponFactoryInit(IIoC&);
void ClientSettingsInit(IIoC&);
void SocialServices(IIoC&);
void StreamingAssetsStorageServiceInitializer(IIoC&);
void CoreServices(IIoC&);    // game model, GUI manager, content
void GameModelInit(IIoC&);   // called by CoreServices
void GuiManagerInit(IIoC&);  // called by CoreServices
void BoughtWeaponStorageInit(IIoC&);
void PlayerEquipmentInit(IIoC&);
void TutorialManagerInit(IIoC&);
void WeaponServerConfigsInit(IIoC&);
void WeaponUpgradesInit(IIoC&);
void AbilitiesDataInit(IIoC&);
void GuiPresentersInitializer(IIoC&);
void MatchPendingScreenPresenterInit(IIoC&);  // called by GuiPresentersInitializer

inline constexpr IServiceInitializer ServiceInitializers[] = {ClientStatusControllerInit,
                                                              MatchControllerInit,
                                                              IErrorListenerInitializer,
                                                              WeaponFactoryInit,
                                                              ClientSettingsInit,
                                                              SocialServices,
                                                              StreamingAssetsStorageServiceInitializer,
                                                              CoreServices,
                                                              BoughtWeaponStorageInit,
                                                              PlayerEquipmentInit,
                                                              TutorialManagerInit,
                                                              WeaponServerConfigsInit,
                                                              WeaponUpgradesInit,
                                                              AbilitiesDataInit,
                                                              GuiPresentersInitializer};

}  // namespace game
