#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

class LocalPools;

struct SpawnSettings {
  Ref<SceneObject> parent = {};
  Vec3 position{5000};  // below the parent; by default far from everything
  Quat rotation{1, 0, 0, 0};
  bool worldPositionStays = true;  // the copy keeps its size in the world, not the one below its parent
  bool setActive = true;
};

// Copies that are used again instead of being made anew. A copy bears its template's name. One pool object stands in each
// battle scene; without one a spawned object is simply made, and a recycled one destroyed.
class ObjectPool final : public Component {
 public:
  static Ref<ObjectPool> Instance();  // of the scenes that are open; none: there is none

  static void CreatePool(const SceneObject& prefab, int size);  // has one already: nothing

  static SceneObject& Spawn(const SceneObject& prefab, const SpawnSettings& settings = {});
  template <class T> static T& Spawn(const T& prefab, const SpawnSettings& settings = {});  // T: a component of it
  // In game time; a copy that is free by then, or used by somebody else, is left alone.
  static void Recycle(SceneObject& copy, float delaySeconds = 0);
  static void RecycleAll(const SceneObject& prefab);
  static void RecycleAll();
  static bool IsSpawned(const SceneObject& copy);
  static std::vector<Ref<SceneObject>> GetSpawned(const SceneObject& prefab);
  static Ref<const SceneObject> FindGameObjectBy(std::string_view prefabName);

  ObjectPool();
  ~ObjectPool() override;
  void OnCreate() override;
  void OnStart() override;

  static void Fields(auto&& field) { field(Names<&ObjectPool::m_startupPoolMode, &ObjectPool::m_startupPools>); }

 private:
  enum class StartupPoolMode { WhenCreated, WhenStarted, CallManually };
  struct StartupPool {
    int Size = 0;
    Ref<SceneObject> Prefab;
  };
  void CreateStartupPools();
  Routine RecycleLater(Ref<SceneObject> copy, float delaySeconds);
  static Routine DestroyLater(Ref<SceneObject> copy, float delaySeconds);

  StartupPoolMode m_startupPoolMode = StartupPoolMode::WhenCreated;
  std::vector<StartupPool> m_startupPools;
  std::unique_ptr<LocalPools> m_local;
};

template <class T> T& ObjectPool::Spawn(const T& prefab, const SpawnSettings& settings) {
  return *Spawn(prefab.Object(), settings).template Find<T>();
}

}  // namespace game
