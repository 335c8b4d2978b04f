#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/decals/DecalController.h"
#include "game/rendering/IDecalsController.h"

namespace game {

// Bears the marks of shots on a player. While the player can't be hurt, they look like shots that glance off.
class PlayerDecalsController final : public PlayerComponent, public IDecalsController {
 public:
  SceneObject& Object() const override { return Component::Object(); }
  DecalType CurrentType() const override { return DecalType::Player; }
  WeaponDecalType ForceDecalType() const override { return m_forceDecalType; }
  bool ForceLocalDecal() const override { return m_forceLocalDecal; }

  Ref<DecalController> CreateDecal(Vec3 position, Vec3 direction, Ref<SceneObject> hit, const SceneObject& prefab,
                                   Vec3 lookDirection) override {
    const bool isProtected = m_currentOutlineState == OutlineStates::NoDamage && m_noDamageDecal;
    return DecalController::Show(isProtected ? m_noDamageDecal->Object() : prefab, position, {direction, hit, this},
                                 lookDirection);
  }

  void OnPlayerInitialized() override {
    auto* player = dynamic_cast<IGamePlayerController*>(Controller().Get());
    if (!player || player->IsCurrentPlayer()) return;
    player->eChangeOutline += {this, [this](OutlineStates state) { m_currentOutlineState = state; }};
  }

  static void Fields(auto&& field) {
    using T = PlayerDecalsController;
    PlayerComponent::Fields(field);
    field(Names<&T::m_forceDecalType, &T::m_forceLocalDecal, &T::m_noDamageDecal>);
  }

 private:
  WeaponDecalType m_forceDecalType = WeaponDecalType::None;
  bool m_forceLocalDecal = false;
  Ref<DecalController> m_noDamageDecal;
  OutlineStates m_currentOutlineState = OutlineStates::Default;
};

static const Registered<PlayerDecalsController> registered;

}  // namespace game
