#include <algorithm>

#include "engine/render/Renderer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// A display on the local player's gun: metres to what is under the crosshair. The material shows "_Value" in digits.
class DigitalClock_FX final : public BaseGameObject {
 public:
  using Needs = Beside<MeshRenderer>;

  void OnStart() override { m_renderer = Object().Find<Renderer>(); }

  void OnFrame() override {
    constexpr float MostMetres = 99;
    const auto weapons = FindController<IPlayerWeaponController>();
    const float metres = weapons ? std::clamp(weapons->Dist(), 0.0f, MostMetres) : 0;
    m_renderer->block.Set("_Value", metres / 100);
  }

 private:
  Ref<Renderer> m_renderer;
};

const Registered<DigitalClock_FX> registered;

}  // namespace
}  // namespace game
