// Parts of the game that have no object yet. Each definition here is weak: it gives way to the real one as soon as
// that is linked, and its line can go then.
#include "engine/core/Engine.h"
#include "game/gui/SimpleDialog.h"
#include "game/services/StatisticSystem.h"
#include "game/startup/ServiceTables.h"
#include "game/startup/StartupHooks.h"
#include "game/weapons/IWeaponFactory.h"

#define COMING [[gnu::weak]]

namespace game {
COMING void PhotonEventsManager::Init() {}

COMING void TryPaintWeaponGameObject(Ref<WeaponSkinContainer>, SceneObject&, std::string_view) {}
COMING std::string EventName(int) { return ""; }
COMING bool StatisticSystem::Stamp(TrackEventRequest&) { return false; }
COMING void StatisticSystem::SendEvent(const TrackEventRequest&) {}
COMING void StatisticSystem::AppStart() {}
COMING void StatisticSystem::Setup() {}
COMING void StatisticSystem::InitWithUserId(std::string_view) {}
COMING void StatisticSystem::Uninit() {}
COMING bool StatisticSystem::Inited() { return false; }
COMING bool StatisticSystem::IsFirstSession() { return false; }
COMING Event<>& StatisticSystem::InitDone() {
  static Global<Event<>> done;
  return *done;
}

COMING void ClientStatusControllerInit(IIoC&) {}
COMING void MatchControllerInit(IIoC&) {}
COMING void WeaponFactoryInit(IIoC&) {}
COMING void SocialServices(IIoC&) {}
COMING void GuiManagerInit(IIoC&) {}
COMING void TutorialManagerInit(IIoC&) {}
COMING void WeaponServerConfigsInit(IIoC&) {}
COMING void AbilitiesDataInit(IIoC&) {}
COMING void GuiPresentersInitializer(IIoC&) {}

// Not weak enough: these go as soon as there are views.
COMING void UICanvasGroupBase::SetVisible(bool, SetVisibleOptions) {}
COMING void GuiControllerBase::Setup(game::DisplayMode) {}
COMING void GuiControllerBase::AnimateOpen(Action) {}
COMING void GuiControllerBase::AnimateClose(Action) {}
COMING void GuiControllerBase::Dispose() {}
COMING bool GuiControllerBase::OnAndroidBackButton() { return false; }
COMING void GuiController::Close() {}
COMING void GuiController::CloseImmediate() {}
COMING void GuiController::Setup(game::DisplayMode) {}
COMING void GuiController::AnimateOpen(Action) {}
COMING void GuiController::AnimateClose(Action) {}
COMING void GuiController::Dispose() {}
COMING bool GuiController::OnAndroidBackButton() { return false; }
COMING void GuiController::OnStart() {}
COMING void SimpleDialog::OnCreate() {}
COMING void SimpleDialog::OnDestroy() {}
COMING void SimpleDialog::Close() {}
COMING void SimpleDialog::Dispose() {}
COMING void SimpleDialog::InitOkDialog(const OkTexts&) {}
COMING void SimpleDialog::InitOkDialogWithTimer(const OkTexts&, float, Action) {}
COMING void SimpleDialog::InitYesNoDialog(const YesNoTexts&) {}
}  // namespace game
