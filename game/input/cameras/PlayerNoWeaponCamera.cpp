#include "engine/render/Camera.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Beside the local player's camera: while the battle's screen is hidden, it doesn't see his hands either.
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
