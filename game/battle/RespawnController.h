#pragma once
#include <span>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/meta/GameModeType.h"
#include "game/meta/PlayerModel.h"

namespace game {

// A place where players enter the scene, looking along its forward direction.
class RespawnController : public BaseGameObject {
 public:
  bool TestModePlayerSpawn() const { return m_testModePlayerSpawn; }
  game::Team Team() const { return m_team; }
  bool BotSpawnPoint() const { return m_botSpawnPoint; }

  void SpawnPlayer(SceneObject& player, Ref<SceneObject> cameraHolder = {}) const;
  bool Has(const SceneObject& player) const;                          // the player stands here
  float GetMinDistanceToPawn(std::span<const Vec3> positions) const;  // no positions: the largest float
  // Whether nobody stands near the place and no opponent sees it.
  bool IsSafe(std::span<const Vec3> players, std::span<const Vec3> opponents) const;

  static void Fields(auto&& field) {
    using T = RespawnController;
    field(Names<&T::m_testModePlayerSpawn, &T::m_team, &T::m_botSpawnPoint>);
  }

 private:
  bool m_testModePlayerSpawn = false, m_botSpawnPoint = false;
  game::Team m_team = game::Team::red;
};

// All RespawnControllers of a scene. FindController finds the collection.
class RespawnsCollection : public BaseGameObject {
 public:
  using Places = std::vector<Ref<RespawnController>>;

  const Places& All() const { return m_main; }
  Places For(const PlayerModel&, GameModeType) const;
  Places OfAnyTeam() const;  // for battles without teams: the places of both teams, and of no team

  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&RespawnsCollection::m_main>); }

 private:
  Places Where(bool (*holds)(const RespawnController&)) const;

  Places m_main;
};

// Chooses by chance among the places that nobody stands near and no opponent sees. If there is none: of the places that
// nobody stands near, the one farthest from opponents. If somebody stands near each place: the first one. Null: `from`
// is empty.
Ref<RespawnController> ChooseRespawn(std::span<const Ref<RespawnController>> from, std::span<const Vec3> players,
                                     std::span<const Vec3> opponents = {});

}  // namespace game
