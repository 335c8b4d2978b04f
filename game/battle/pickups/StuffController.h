#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/physics/Collider.h"
#include "game/foundation/BaseGameObject.h"
#include "game/session/room/SharedCopy.h"

namespace game {

// Something to be collected by walking into it. From a pool: whoever listens does so for one of its lives.
class StuffController final : public BaseGameObject, public TriggerEnter, public SharedCopy {
 public:
  Event<StuffController&> PickedUp;  // by the local player
  Event<> Removed;                   // by whomever

  void OnCreate() override;
  void OnFrame() override;
  void OnDisable() override;
  void OnTriggerEnter(Collider& other) override;

  static void Fields(auto&& field) { field(Names<&StuffController::m_tinVariants>); }

 private:
  std::vector<Ref<SceneObject>> m_tinVariants;  // its looks; each client chooses one
};

}  // namespace game
