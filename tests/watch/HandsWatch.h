#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/watch/Me.h"

namespace game {

// For tests: one's hands hold a gun, which does what one's fingers want.
class HandsWatch {
 public:
  std::vector<std::string> Faults() {
    std::vector<std::string> faults;
    const Ref<IGamePlayerController> me = LivingMe();
    const Ref<IPlayerWeaponController> weapons = me ? me->PlayerWeaponController() : nullptr;
    if (!weapons || weapons->CurrentUseWeapon() != WeaponInternalType::Main) return faults;
    const Ref<IWeaponController> gun = weapons->CurrentWeapon();
    if (!gun || !gun->Object().IsActive()) return {"one's hands are empty"};
    if (gun->IsActiveAim()) return faults;
    if (!IsShown(*gun)) faults.push_back("one doesn't see one's gun");
    if (IsBeforeEyes(*me, *gun)) faults.push_back("one's gun stays before one's eyes, as if one aimed");
    return faults;
  }

 private:
  static bool IsShown(const IWeaponController& gun) {
    return std::ranges::any_of(gun.Object().FindAllInChildren<RendererManager>(Which::All),
                               [](const auto& part) { return part->Renderer().IsActiveAndEnabled(); });
  }
  static bool IsBeforeEyes(const IGamePlayerController& me, const IWeaponController& gun) {
    constexpr float Aside = 0.03f;  // metres
    const Vec3 sight = me.CameraInfo()->cameraTransform->ToLocal(gun.AimPivot()->Position());
    return glm::length(Vec2(sight)) < Aside;
  }
};

}  // namespace game
