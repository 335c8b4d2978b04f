#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/rendering/IDecalsController.h"

namespace game {

// Bears the marks of shots on a thing in the scene.
class SceneDecalController : public BaseGameObject, public IDecalsController {
 public:
  SceneObject& Object() const override { return Component::Object(); }
  DecalType CurrentType() const override { return DecalType::Scene; }
  WeaponDecalType ForceDecalType() const override { return m_forceDecalType; }
  bool ForceLocalDecal() const override { return m_forceLocalDecal; }
  Ref<DecalController> CreateDecal(Vec3 position, Vec3 direction, Ref<SceneObject> hit, const SceneObject& prefab,
                                   Vec3 lookDirection) override;
  void changeDecalType(WeaponDecalType type) { m_forceDecalType = type; }

  static void Fields(auto&& field) {
    field(Names<&SceneDecalController::m_forceDecalType, &SceneDecalController::m_forceLocalDecal>);
  }

 private:
  WeaponDecalType m_forceDecalType = WeaponDecalType::None;
  bool m_forceLocalDecal = false;
};

// Bears the marks on things that have no IDecalsController of their own.
class RemoteDecalController final : public SceneDecalController {};

}  // namespace game
