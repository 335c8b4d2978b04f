#pragma once
#include <cstdint>
#include <deque>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

struct SpawnSettings;

// Free and used copies of templates, for one ObjectPool. Free ones wait below it, inactive.
class LocalPools {
 public:
  using Prefab = Ref<const SceneObject>;
  explicit LocalPools(SceneObject& home) : m_home(home) {}

  void Create(const SceneObject& prefab, int size);  // a second time: nothing
  bool Has(const SceneObject& prefab) const;
  Prefab FindBy(std::string_view name) const;

  // The copy that has been free for longest, or a new one. A template without a pool: none.
  Ref<SceneObject> Take(const SceneObject& prefab);
  // False: not a copy of any pool. One that is free already stays so.
  bool GiveBack(SceneObject& copy);

  // A number for each time that a copy is taken. 0: free, or not from here.
  std::uint64_t UseOf(const SceneObject& copy) const;
  // All in use, in the order in which they were taken. None: of every template.
  std::vector<Ref<SceneObject>> InUse(Prefab prefab) const;

 private:
  struct Pool {
    Prefab prefab;
    std::deque<Ref<SceneObject>> free;
  };
  struct Copy {
    Ref<SceneObject> object;
    std::size_t pool = 0;
    std::uint64_t use = 0;
  };
  SceneObject& Make(std::size_t pool);
  std::size_t IndexOf(const SceneObject& prefab) const;

  SceneObject& m_home;
  std::vector<Pool> m_pools;                         // in the order of their making
  std::unordered_map<std::uint32_t, Copy> m_copies;  // by id
  std::uint64_t m_uses = 0;
};

// A copy that no hook has run on yet.
SceneObject& CopyInactive(const SceneObject& prefab, Ref<SceneObject> parent);

}  // namespace game
