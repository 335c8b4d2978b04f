#include "game/presentation/skin/SkinsSceneController.h"

#include <algorithm>

#include "game/foundation/ControllersManager.h"

namespace game {

void SkinsSceneController::OnCreate() { ControllersManager::Instance().AddController(this); }

Ref<PlayerSkinContainer> SkinsSceneController::GetSkinContainer(BodyType type) const {
  const int index = GetBodyIndex(type);
  if (index >= std::ssize(m_availableSkins)) return nullptr;
  const Ref<PlayerSkinContainer> container = m_availableSkins[static_cast<std::size_t>(index)];
  return container && container->bodyType == type ? container : nullptr;
}

int SkinsSceneController::GetBodyIndex(BodyType type) const {
  const auto found =
      std::ranges::find_if(m_availableSkins, [&](const auto& skins) { return skins && skins->bodyType == type; });
  return found == m_availableSkins.end() ? 0 : static_cast<int>(found - m_availableSkins.begin());
}

static const Registered<SkinsSceneController> registered;

}  // namespace game
