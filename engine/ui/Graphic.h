#pragma once
#include <cstdint>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Scene.h"

namespace engine {

// What is seen. Meshes are built anew every frame: write any field at any time.
class Material;
class Texture;
struct UiVertex {
  Vec2 position, uv;
  std::uint32_t rgba = ~0u;
  std::uint8_t grey = 0, edge = 0;
};                                     // edge > 0: a glyph's distance field
using UiMesh = std::vector<UiVertex>;  // triangles, three vertices each
void AddQuad(UiMesh&, const UiVertex (&corners)[4]);
class Graphic : public Component {
 public:
  Color color;
  bool touchable = true;
  Ref<Material> material;                  // none: the shared UI material
  Ref<Material> RenderedMaterial() const;  // what to copy from
  virtual Ref<Texture> MainTexture() const;
  virtual void Build(UiMesh&) const;                       // in own space (UiRect::Area); default: one quad
  virtual Vec2 Preferred(float width) const;               // for layout; default: none
  void FadeColor(Color to, float seconds, bool alphaToo);  // on top of `color`, unscaled time
  void FadeAlpha(float to, float seconds);
};
struct Sprite : Asset {
  Ref<Texture> texture;
  Rect pixels;
  Vec4 border{0};
  Vec2 pivot{0.5f};
  static Ref<Sprite> Whole(Ref<Texture>);
};
class Image : public Graphic {  // no sprite: a plain rectangle
 public:
  enum class Draw {
    Simple,
    Sliced,
    Tiled,
    Filled
  };  // a sprite with a border is Sliced unless Tiled or Filled is asked
  enum class Fill { Horizontal, Vertical, Radial };
  enum class Side { Left, Right, Top, Bottom };
  Ref<Sprite> sprite, overrideSprite;  // the override wins until it is cleared
  Draw draw = Draw::Simple;
  Fill fill = Fill::Horizontal;
  Side fillFrom = Side::Left;
  bool clockwise = true;
  float FillAmount() const;
  void SetFillAmount(float);  // kept within 0..1
  bool keepAspect = false;
  float touchAlpha = 0;  // touches pass where the sprite's alpha is below
  void SetNativeSize();
};
struct TextureImage : Graphic {
  Ref<Texture> texture;
  Rect uv{{0, 0}, {1, 1}};
};
struct Mask : Component {};  // cuts what is below, touches too: to its Image's filled part, else its rectangle
struct UiEffect : Component {
  virtual void Change(UiMesh&) const = 0;
};                          // on a graphic; enabled ones run in component order
struct Shadow : UiEffect {  // spread without offset: an outline
  Color color{0, 0, 0, 0.5f};
  Vec2 offset{2, -2};
  float spread = 0;
  void Change(UiMesh&) const override;
};
struct GreyOut : UiEffect {
  float amount = 1;
  void Change(UiMesh&) const override;
};
struct UiParticles : Graphic {  // a burst around its pivot
  Ref<Sprite> sprite;
  int count = 12;
  float speed = 200, size = 16, seconds = 0.5f;
  void Play();
  void Stop();
};

}  // namespace engine
