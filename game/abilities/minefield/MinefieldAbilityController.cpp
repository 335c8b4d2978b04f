#include "engine/physics/Physics.h"
#include "game/abilities/minefield/Minefield.h"
#include "game/abilities/thrown/ThrowingAbilityController.h"

namespace game {
namespace {

// Lays a minefield at the player's feet. Where there is no ground the use is lost.
class MinefieldAbilityController final : public ThrowingAbilityController {
  float TimeToAttack() const override { return PresetAs<MinefieldAbilityContainer>().finishTime; }

  void Throw() override {
    constexpr float Reach = 20;
    const auto& preset = PresetAs<MinefieldAbilityContainer>();
    const Vec3 eye = CameraTransform().Position();
    const auto ground = Physics::Cast({eye, {0, -1, 0}}, Reach, Layers::Mask({"PlayerCollisionLayer"}));
    if (!ground) return;
    const Quat heading = FromEuler({0, ToEuler(CameraTransform().Rotation()).y, 0});
    const Ref<SceneObject> field = NetObject::Create(preset.minefieldPrefabName, ground->point, heading);
    if (field) field->Find<Minefield>()->SpawnMines(preset, eye);
  }
};

const Registered<MinefieldAbilityController> registered;

}  // namespace
}  // namespace game
