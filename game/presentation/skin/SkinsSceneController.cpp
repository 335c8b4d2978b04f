#include <algorithm>

#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/tools/Collections.h"
#include "game/presentation/skin/ISkinsSceneController.h"

namespace game {

class SkinsSceneController final : public BaseGameObject, public ISkinsSceneController {
 public:
  const std::vector<Ref<PlayerSkinContainer>>& AvailableSkins() const override { return m_availableSkins; }

  Ref<PlayerSkinContainer> GetSkinContainer(BodyType type) const override {
    const int index = GetBodyIndex(type);
    if (index >= std::ssize(m_availableSkins)) return nullptr;
    const Ref<PlayerSkinContainer> container = m_availableSkins[static_cast<std::size_t>(index)];
    return container && container->bodyType == type ? container : nullptr;
  }

  int GetBodyIndex(BodyType type) const override {
    return FirstIndexOf(
        m_availableSkins, [&](const auto& skins) { return skins->bodyType == type; }, 0);
  }

  void OnCreate() override { ControllersManager::Instance().AddController(this); }
  static void Fields(auto&& field) { field(Names<&SkinsSceneController::m_availableSkins>); }

 private:
  std::vector<Ref<PlayerSkinContainer>> m_availableSkins;
};

static const Registered<SkinsSceneController> registered;

}  // namespace game
