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
  static void Remove(const IGamePlayerController& player);  // and ends it; as a scene ends the pool may be gone first

  // Lies down in the player's place and pose. None: it has no ragdoll.
  Ref<RagdollController> Spawn(const IGamePlayerController& player);
  void Recycle(const IGamePlayerController& player);
  // None: the player lives.
  Ref<RagdollController> GetSpawnedRagdollBy(const IGamePlayerController& player) const;

 private:
  struct Entry {
    std::uint32_t player;  // the id of its object
    Ref<RagdollController> ragdoll;
    bool isSpawned = false;
  };
  Entry* Find(const IGamePlayerController& player);

  std::vector<Entry> m_ragdolls;
};

}  // namespace game
