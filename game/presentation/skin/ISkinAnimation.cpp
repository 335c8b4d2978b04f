#include "game/presentation/skin/ISkinAnimation.h"

#include "engine/render/Renderer.h"
#include "game/presentation/skin/Skeleton.h"

namespace game {
namespace {

template <class T> Ref<T> FindBelow(const ISkinAnimation& host) {
  return dynamic_cast<const Component&>(host).Object().FindInChildren<T>(Which::All);
}

}  // namespace

Ref<Skeleton> ISkinAnimation::Skeleton() const { return FindBelow<game::Skeleton>(*this); }
Ref<LodGroup> ISkinAnimation::LODGroup() const { return FindBelow<LodGroup>(*this); }

}  // namespace game
