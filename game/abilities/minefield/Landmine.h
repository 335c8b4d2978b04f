#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/session/room/PhotonMessages.h"

namespace game {

// One mine. Players to whom it is hostile set it off by coming near; anybody may shoot it to pieces before.
class Landmine final : public BaseGameObject, public IDamageReceiver {
 public:
  void Place(Vec3 position, bool isHostile);
  void Activate(int health);
  void Deactivate();
  bool IsUsed() const { return Object().IsSetActive(); }
  bool IsInReach(Vec3 player, float radius) const;
  void Explode();  // on all clients

  void ListCalls(Calls& calls) override;
  void AddDamageFrom(const DamageMessage& hit) override;

  static void Fields(auto&& field) { field(Names<&Landmine::m_explosionPrefab>); }

 private:
  void ExplodeLandmine(const Caller& caller);

  Ref<SceneObject> m_explosionPrefab;
  int m_currentHealth = 0;  // 0: the mine isn't live
  bool m_isHostile = false;
};

}  // namespace game
