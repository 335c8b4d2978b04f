#pragma once
#include <cstdint>
#include <deque>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

struct SpawnSettings {
  Ref<SceneObject> parent = {};
  Vec3 position{5000};  // relative to the parent; by default far from everything
  Quat rotation{1, 0, 0, 0};
  bool worldPositionStays = true;  // true: the parent's scale doesn't change the copy's size
  bool setActive = true;
};

// Copies of templates, used again instead of being made anew. A copy bears its template's name. The lobby's scene and
// each battle's have one ObjectPool; free copies are inactive below it. Without an ObjectPool, Spawn makes a new copy
// and Recycle destroys it.
class ObjectPool final : public Component {
 public:
  using Prefab = Ref<const SceneObject>;

  static Ref<ObjectPool> Instance();  // none: no open scene has one

  static void CreatePool(const SceneObject& prefab, int size);  // does nothing if the prefab has a pool
  static bool IsPoolExist(const SceneObject& prefab);

  // The copy that has been free for longest, or a new one.
  static SceneObject& Spawn(const SceneObject& prefab, const SpawnSettings& settings = {});
  template <class T> static T& Spawn(const T& prefab, const SpawnSettings& settings = {});  // T: component of prefab
  // Gives the copy back after the delay, unless it is free by then or somebody else uses it.
  static void Recycle(SceneObject& copy, float delaySeconds = 0);
  static void RecycleAll(Prefab prefab = {});  // no prefab: all copies, and this client's networked objects

  static bool IsSpawned(const SceneObject& copy) { return UseOf(copy) != 0; }
  static std::uint64_t UseOf(const SceneObject& copy);             // number of its present use; 0: free
  static std::vector<Ref<SceneObject>> GetSpawned(Prefab prefab);  // in the order of spawning; no prefab: all
  static int CountSpawned(const SceneObject& prefab) { return int(GetSpawned(prefab).size()); }
  static std::vector<Ref<SceneObject>> GetPooled(Prefab prefab);  // free ones, the next one first; no prefab: all
  static int CountPooled(const SceneObject& prefab) { return int(GetPooled(prefab).size()); }
  static int CountAllPooled() { return int(GetPooled({}).size()); }
  static Prefab FindGameObjectBy(std::string_view prefabName);

  void OnCreate() override;
  void OnStart() override;
  static void Fields(auto&& field) { field(Names<&ObjectPool::m_startupPoolMode, &ObjectPool::m_startupPools>); }

 private:
  enum class StartupPoolMode { WhenCreated, WhenStarted, CallManually };
  struct StartupPool {
    int Size = 0;
    Ref<SceneObject> Prefab;
  };
  struct Pool {
    Prefab prefab;
    std::deque<Ref<SceneObject>> free;
  };
  struct Copy {
    Ref<SceneObject> object;
    std::size_t pool = 0;
    std::uint64_t use = 0;
  };
  void CreateStartupPools() const;
  SceneObject& Make(std::size_t pool);
  Ref<SceneObject> Take(const SceneObject& prefab);  // none: the template has no pool
  bool GiveBack(SceneObject& copy);                  // false: not a copy of any pool
  static Routine RecycleLater(Ref<SceneObject> copy, float delaySeconds);

  StartupPoolMode m_startupPoolMode = StartupPoolMode::WhenCreated;
  std::vector<StartupPool> m_startupPools;
  std::vector<Pool> m_pools;                         // in the order of their making
  std::unordered_map<std::uint32_t, Copy> m_copies;  // by id
  std::uint64_t m_uses = 0;
};

template <class T> T& ObjectPool::Spawn(const T& prefab, const SpawnSettings& settings) {
  return *Spawn(prefab.Object(), settings).template Find<T>();
}

}  // namespace game
