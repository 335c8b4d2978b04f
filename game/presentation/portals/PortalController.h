#pragma once
#include <functional>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class ParticleSystem;
}

namespace game {

struct PortalContainer;

// A portal that opens on the ground below somebody, closes by itself and goes back to its pool.
class PortalController final : public BaseGameObject {
 public:
  using Origin = std::function<Ref<SceneObject>()>;
  // `below` gives the object under which the portal opens. Without object or ground the portal stays shut.
  void Init(Origin below);

  static void Fields(auto&& field) {
    field(Names<&PortalController::m_preset, &PortalController::m_vfx, &PortalController::m_layerMask>);
  }

 private:
  Routine Open(Origin below);
  bool Place(const Origin& below);
  Routine Emit();
  void Trigger(std::string_view name);

  Ref<PortalContainer> m_preset;
  Ref<ParticleSystem> m_vfx;
  LayerMask m_layerMask;
};

}  // namespace game
