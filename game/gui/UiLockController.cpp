/*
 * Keeps a list of owners that hold the interface locked, and shows the lock while the list isn't
 * empty. Lock edits the list and calls Visualize when the result of Locked flips; Visualize tells
 * the buttons and the gui manager and starts the greying, which OnEachFrame carries on. Before
 * Init and after Uninit there is no gui manager, so Lock just records owners.
 */
#include "game/gui/UiLockController.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/IGuiManager.h"
#include "game/gui/buttons/ButtonsController.h"

namespace game {
namespace {

constexpr double AnimSeconds = 2;

struct State : Tracked {
  std::vector<Ref<const Tracked>> owners;
  Ref<Material> lockedMaterial;
  Ref<ButtonsController> buttonsController;
  Ref<IGuiManager> guiManager;
  std::optional<double> animStart;

  void Visualize();
  void OnEachFrame();
};
Global<State> state;

void SetDesaturation(double share) { Shaders::Globals().Set("_DesaturateGlobal", share); }

void State::Visualize() {
  const bool locked = UiLockController::Locked();
  CinderLog::Log("UiLockController.Visualize({0})", locked);
  Event<>& eachFrame = UpdateManager::Instance().UpdateEvt;
  // Taken off first, so that a repeated call, such as one from Init, doesn't subscribe twice.
  eachFrame -= {this, &State::OnEachFrame};
  if (locked) {
    // Has to be loaded before LockAllButtons below, which fetches it through LockedMaterial for
    // the widgets.
    if (!lockedMaterial) lockedMaterial = Resources::Load<Material>("Materials/DesaturateGlobal");
    animStart = Clock::Now();
    SetDesaturation(0);
    eachFrame += {this, &State::OnEachFrame};
  }
  if (buttonsController) buttonsController->LockAllButtons(locked);
  if (guiManager) guiManager->ShowConnection(locked);
}

void State::OnEachFrame() {
  if (!UiLockController::Locked()) return Visualize();  // the last owner was destroyed
  if (!animStart) return;
  // Half a second after the start this is 0.25; a late frame can push it past 1, hence the min.
  const double share = (Clock::Now() - *animStart) / AnimSeconds;
  SetDesaturation(std::min(share, 1.0));
  // The handler stays subscribed after the greying is done, because it also watches for owners
  // that vanish without unlocking.
  if (share >= 1) animStart.reset();
}

}  // namespace

void UiLockController::Init(ButtonsController& buttons, IGuiManager& manager) {
  CinderLog::Log("UiLockController.Init({0})", Locked());
  state->buttonsController = buttons;
  state->guiManager = manager;
  if (Locked()) state->Visualize();
}

void UiLockController::Lock(const Tracked& owner, bool locked) {
  CinderLog::Log("UiLockController.Lock({0}, {1})", NameOf(owner), locked);
  const bool wasLocked = Locked();
  // Erased before it is added, so an owner is listed once however often it locks, and one unlock
  // is enough.
  std::erase(state->owners, Ref(owner));
  if (locked) state->owners.push_back(owner);
  if (Locked() != wasLocked && state->guiManager) state->Visualize();
}

void UiLockController::Uninit() {
  UpdateManager::Instance().UpdateEvt -= {&*state, &State::OnEachFrame};
  if (state->lockedMaterial) state->lockedMaterial->Destroy();
  state->owners.clear();
  state->lockedMaterial = nullptr;
  state->buttonsController = nullptr;
  state->guiManager = nullptr;
}

bool UiLockController::Locked() {
  std::erase(state->owners, nullptr);
  return !state->owners.empty();
}

Ref<Material> UiLockController::LockedMaterial() { return state->lockedMaterial; }

}  // namespace game
