#include "engine/render/Camera.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Stands beside the local player's camera, and hides the player's hands from it while the settings hide the battle's
// screen.
class PlayerNoWeaponCamera final : public Component {
 public:
  void OnCreate() override {
    SettingsModel::Instance().SettingsChanged += {this, &PlayerNoWeaponCamera::OnSettingsChanged};
    OnSettingsChanged();
  }

 private:
  void OnSettingsChanged() {
    const std::uint32_t hands = Layers::GetLayerMasks({"Personal"}).bits;
    std::uint32_t& seen = Object().Find<Camera>()->layers.bits;
    seen = SettingsModel::Instance().CurrentConfig().BattleUIEnabled ? seen | hands : seen & ~hands;
  }
};
const Registered<PlayerNoWeaponCamera> registered;

}  // namespace
}  // namespace game
