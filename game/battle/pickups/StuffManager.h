#pragma once
#include <map>
#include <set>
#include <vector>

#include "engine/net/NetObject.h"
#include "game/battle/Objectives.h"
#include "game/battle/pickups/StuffController.h"
#include "game/battle/pickups/StuffSpawnController.h"

namespace game {

struct IBattleModeController;

// Lets pickups appear, and counts who carries how many. The master decides who was first. Whoever dies drops his.
class StuffManager final : public BaseGameObject, public NetCalls, public IStuffManager {
 public:
  int CountOf(Actor player) const override;
  int LocalPlayerStuffCount() const override { return CountOf(Room::Current().Me().actor); }

  void OnEnable() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDisable() override;
  void ListCalls(Calls& calls) override;

  static void Fields(auto&& field) { field(Names<&StuffManager::m_spawners, &StuffManager::m_playerStuffSpawner>); }

 private:
  struct Spawner {
    Ref<StuffSpawnController> controller;
    int maxCount = 5;  // at once
    bool useTimer = true;
    float timer = 5;  // seconds from one to the next

    int spawnedCount = 0;
    float waited = 0;
    static void Fields(auto&& field) {
      field(Names<&Spawner::controller, &Spawner::maxCount, &Spawner::useTimer>);
      field(Names<&Spawner::timer>);
    }
  };
  static constexpr std::int32_t Dropped = -1;  // in place of a spawner's index

  void Spawn(StuffSpawnController& spawner, int count, std::int32_t index);
  void OnStuffInit(const std::vector<std::int32_t>& ids, std::int32_t index, const Caller& caller);
  void OnPickedUp(StuffController& stuff);
  void OnPlayerJoined(RoomPlayer& player);
  void DropOfTheDead();

  void TryUpdateInfoRPC(std::int32_t id, std::int16_t count, const Caller& caller);
  void UpdateInfo(std::int32_t player, std::int16_t count);
  void SendInfo(const std::vector<std::int32_t>& players, const Bytes& counts, const std::vector<std::int32_t>& ids);

  std::vector<Spawner> m_spawners;
  Ref<StuffSpawnController> m_playerStuffSpawner;

  Ref<IBattleModeController> m_mode;
  std::set<std::int32_t> m_availableStuff;        // that nobody has collected yet
  std::map<std::int32_t, int> m_playerStuffInfo;  // by actor
};

}  // namespace game
