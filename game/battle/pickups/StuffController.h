#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/physics/Collider.h"
#include "game/foundation/BaseGameObject.h"
#include "game/session/room/SharedCopy.h"

namespace game {

// A pickup, which players collect by walking into it. It comes from a pool and forgets its listeners as it goes back.
class StuffController final : public BaseGameObject, public TriggerEnter, public SharedCopy {
 public:
  Event<StuffController&> PickedUp;  // raised when the local player picks it up
  Event<> Removed;                   // raised for whatever reason the pickup disappears

  void OnCreate() override;
  void OnFrame() override;
  void OnDisable() override;
  void OnTriggerEnter(Collider& other) override;

  static void Fields(auto&& field) { field(Names<&StuffController::m_tinVariants>); }

 private:
  std::vector<Ref<SceneObject>> m_tinVariants;  // each client chooses one of these looks
};

}  // namespace game
