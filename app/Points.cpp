#include "app/Points.h"

#include <algorithm>

#include "game/foundation/GameObjectExtensions.h"

namespace {

constexpr Point All[] = {
    {"loading", [] { return game::SceneManagerHelper::IsSceneLoaded("Loading_Scene"); }},
};

}  // namespace

std::span<const Point> Points() { return All; }

const Point* FindPoint(std::string_view name) {
  const auto found = std::ranges::find(All, name, &Point::name);
  return found == std::end(All) ? nullptr : found;
}
