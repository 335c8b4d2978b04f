#pragma once
#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"

namespace engine {

class Texture;

// A part of a texture, for interfaces and scenes. Each picture file also gives a sprite of the whole picture.
struct Sprite : Asset {
  Ref<Texture> texture;
  Rect pixels;     // empty: the whole texture
  Vec4 border{0};  // left, top, right, bottom: what doesn't stretch
  Vec2 pivot{0.5f};

  static Ref<Sprite> Whole(Ref<Texture> texture);
  Rect Uv() const;

  void OnLoad() override;
  static void Fields(auto&& field) { field(Names<&Sprite::texture, &Sprite::pixels, &Sprite::border, &Sprite::pivot>); }
};

}  // namespace engine
