#pragma once
#include <vector>

#include "game/foundation/BaseGameObject.h"

namespace game {

struct IGamePlayerController;
class RagdollController;

// All ragdolls of a battle, one for each player. Those of the living wait far outside the map.
class RagdollPool final : public BaseGameObject {
 public:
  static RagdollPool& Instance();

  void Add(IGamePlayerController& player, RagdollController& ragdoll);
  static void Remove(const IGamePlayerController& player);  // also ends the ragdoll; does nothing if the pool has ended

  // Lays the ragdoll down in the player's place and pose. Null: the player has no ragdoll.
  Ref<RagdollController> Spawn(const IGamePlayerController& player);
  void Recycle(const IGamePlayerController& player);
  // Null while the player lives.
  Ref<RagdollController> GetSpawnedRagdollBy(const IGamePlayerController& player) const;

 private:
  struct Entry {
    std::uint32_t player;  // the id of the player's object
    Ref<RagdollController> ragdoll;
    bool isSpawned = false;
  };
  Entry* Find(const IGamePlayerController& player);

  std::vector<Entry> m_ragdolls;
};

}  // namespace game
