#pragma once
#include "engine/net/NetObject.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/data/abilities/AbilityContainers.h"

namespace game {

// Flies after its target, and straight on without one.
class MarkerController final : public ThrowableObject {
 public:
  // By the thrower. `reached` is called when it is there.
  void Launch(Vec3 direction, Ref<NetObject> target, Delegate<> reached);

  void OnFrame() override;
  void ListCalls(Calls& calls) override;

  static void Fields(auto&& field) {
    ThrowableObject::Fields(field);
    field(Names<&MarkerController::preset>);
  }

 private:
  void MarkerControllerInitRPC(Vec3 position, Vec3 direction, std::int32_t viewId);
  void OnLocalCollision(Collider& other) override;
  void Arrive();
  void OnDestroyed() override;

  Ref<ActiveAbility> preset;
  Ref<NetObject> m_currentTarget;
  Vec3 m_defaultDirection{0};  // none: it isn't launched
  Delegate<> m_reachedTarget;
};

}  // namespace game
