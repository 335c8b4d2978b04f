#include "engine/render/Sprite.h"

#include <map>
#include <memory>

#include "engine/core/Engine.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

const Registered<Sprite> registered;

Vec2 SizeOf(const Texture& texture) { return Vec2(texture.Settings().width, texture.Settings().height); }

}  // namespace

Ref<Sprite> Sprite::Whole(Ref<Texture> texture) {
  static Global<std::map<std::uint32_t, std::unique_ptr<Sprite>>> whole;  // by the texture's id
  if (!texture) return {};
  std::unique_ptr<Sprite>& sprite = (*whole)[texture->Id()];
  if (!sprite) {
    sprite = std::make_unique<Sprite>();
    sprite->texture = texture;
    sprite->OnLoad();
  }
  return sprite.get();
}

void Sprite::OnLoad() {
  if (texture && pixels.size == Vec2(0)) pixels = {{0, 0}, SizeOf(*texture)};
}

Rect Sprite::Uv() const {
  if (!texture) return {{0, 0}, {1, 1}};
  const Vec2 size = SizeOf(*texture);
  return {pixels.min / size, pixels.size / size};
}

}  // namespace engine
