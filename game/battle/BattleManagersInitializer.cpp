#include <algorithm>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {
namespace {

struct InitQueue {
  int prio = 0;
  Ref<SceneObject> manager;
};

// Creates the objects that manage a battle, those with the lowest `prio` first, and then removes itself.
class BattleManagersInitializer final : public BaseGameObject {
 public:
  void OnCreate() override {
    std::ranges::stable_sort(m_managers, {}, &InitQueue::prio);
    for (const InitQueue& entry : m_managers) SceneObject::Copy(*entry.manager);
    Object().Destroy();
  }

  static void Fields(auto&& field) { field(Names<&BattleManagersInitializer::m_managers>); }

 private:
  std::vector<InitQueue> m_managers;
};

const Registered<BattleManagersInitializer> registered;

}  // namespace
}  // namespace game
