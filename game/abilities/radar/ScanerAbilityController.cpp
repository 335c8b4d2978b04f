#include "engine/core/Engine.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/radar/Radar.h"

namespace game {
namespace {

// Marks all opponents around the player, and is busy for as long as one sees them.
class ScanerAbilityController final : public ActiveAbilityController {
 public:
  using Needs = Beside<Radar>;

 private:
  bool StartApply() override {
    if (!ActiveAbilityController::StartApply()) return false;
    const auto& preset = PresetAs<ScanerAbilityContainer>();
    Object().SetActive(true);
    MakeSound("Use");
    Object().Find<Radar>()->TryScan(preset.radius, preset.duration, /*showEffect=*/true);
    m_applied = true;
    lastApplyTime = Clock::Now() + preset.duration;
    return true;
  }

  void OnUpdate() override {
    ActiveAbilityController::OnUpdate();
    if (!m_applied || lastApplyTime >= Clock::Now()) return;
    m_applied = false;
    Object().SetActive(false);
    EndApplyHandler();
  }

  bool m_applied = false;
};

const Registered<ScanerAbilityController> registered;

}  // namespace
}  // namespace game
