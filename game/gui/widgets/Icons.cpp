#include "game/gui/widgets/Icons.h"

#include <algorithm>

#include "engine/ui/Graphic.h"
#include "game/data/IconContainers.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

Ref<IconsContainer> icons;

}  // namespace

Color ColorsMap::GetColor(std::string_view id, Color otherwise) const {
  if (const ColorData* found = FindBy(colorsMap, id, &ColorData::id)) return found->color;
  CinderLog::LogError("No color with key: {0}", id);
  return otherwise;
}

Ref<engine::Sprite> SpritesMap::GetSprite(std::string_view id) const {
  if (const SpriteData* found = FindBy(spritesMap, id, &SpriteData::id)) return found->sprite;
  CinderLog::LogWarning("No sprite with key: {0}", id);
  return nullptr;
}

void IconLoader::CreateInstance() {
  icons = TheGame::ioc().getClass<IResourceManager>()->GetResource<IconsContainer>("icons/IconsContainer");
}

void IconLoader::Dispose() { icons = nullptr; }

// Loads the icons if the lobby hasn't: the market can be opened right after a battle, before the lobby.
Ref<engine::Sprite> IconLoader::GetIcon(std::string_view id) {
  if (!icons) CreateInstance();
  return icons ? icons->GetIconById(id) : nullptr;
}

}  // namespace game
