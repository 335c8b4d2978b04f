#pragma once
#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Renderer.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: one's hands hold a gun or an aid kit, and the gun is before one's eyes only while one aims. None of it
// casts a shadow.
class HandsWatch final : public Watch {
  void Look() override {
    constexpr double Drawing = 0.4;  // seconds
    const Ref<IGamePlayerController> me = LivingMe();
    if (me && CastShadow(*me)) Tell(0, "one's hands cast a shadow, as if they flew without a body");
    const Ref<IPlayerWeaponController> weapons = me ? me->PlayerWeaponController() : nullptr;
    if (!weapons || weapons->CurrentUseWeapon() != WeaponInternalType::Main) return;
    const Ref<IWeaponController> gun = weapons->CurrentWeapon();
    if ((gun && gun->IsActiveAim()) || me->CameraInfo()->healingObject->IsActive()) return;
    if (!gun || !IsShown(*gun)) return Tell(Drawing, "one's hands are empty");
    if (IsBeforeEyes(*me, *gun)) Tell(Drawing, "one's gun stays before one's eyes, as if one aimed");
  }

  static bool CastShadow(const IGamePlayerController& me) {
    return std::ranges::any_of(me.CameraInfo()->cameraTransform->FindAllInChildren<MeshRenderer>(),
                               [](const auto& held) { return held->castsShadows; });
  }
  static bool IsShown(const IWeaponController& gun) {
    return std::ranges::any_of(gun.Object().FindAllInChildren<RendererManager>(),
                               [](const auto& part) { return part->Renderer().IsActiveAndEnabled(); });
  }
  static bool IsBeforeEyes(const IGamePlayerController& me, const IWeaponController& gun) {
    constexpr float Aside = 0.03f;  // metres
    const Vec3 sight = me.CameraInfo()->cameraTransform->ToLocal(gun.AimPivot()->Position());
    return glm::length(Vec2(sight)) < Aside;
  }
};

}  // namespace game
