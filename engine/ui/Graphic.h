#pragma once
#include <cstdint>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "engine/render/Sprite.h"
#include "engine/render/UiDrawing.h"

namespace engine {

using Polygon = std::vector<Vec2>;  // convex

void AddQuad(UiMesh& mesh, const UiVertex (&corners)[4]);
void AddRect(UiMesh& mesh, const Rect& area, const Rect& uv, std::uint32_t rgba);

// Something that is drawn. Its mesh is built anew in every frame, so any field may be written at any time.
class Graphic : public Component {
 public:
  Color color;
  bool touchable = true;
  Ref<Material> material;  // none: the shared UI material

  Ref<Material> RenderedMaterial() const;  // `material` or the shared one; copy it to change it for this graphic only
  virtual Ref<Texture> MainTexture() const { return {}; }
  // Adds the mesh, in its own space (that of UiRect::Area) and with `color`; by default one rectangle.
  virtual void Build(UiMesh& mesh) const;
  // For layout: the size that it needs if it may be `width` wide. Gives −1 if any size will do.
  virtual Vec2 Preferred(float width) const;
  // Whether a touch at this point of its rectangle meets it.
  virtual bool IsTouchedAt(Vec2 local) const;

  // Fades to a colour by which `color` is multiplied, in unscaled time.
  void FadeColor(Color to, float seconds, bool alphaToo);
  void FadeAlpha(float to, float seconds);
  Color Tint() const;

  static void Fields(auto&& field) {
    field(Names<&Graphic::color, &Graphic::touchable>);
    field(Names<&Graphic::material>, Optional);
  }

 protected:
  Rect Area() const;

 private:
  Color m_tintFrom, m_tintTo;
  double m_fadeStart = 0;
  float m_fadeSeconds = 0;
};

// Shows a sprite; without one a plain rectangle.
class Image : public Graphic {
 public:
  enum class Draw { Simple, Sliced, Filled };
  enum class Fill { Horizontal, Vertical, Radial };
  enum class Side { Left, Right, Top, Bottom };

  Ref<Sprite> sprite;
  Ref<Sprite> overrideSprite;  // if set, it is shown in place of `sprite`
  Draw draw = Draw::Simple;    // even with Simple, a sprite with a border is sliced
  Fill fill = Fill::Horizontal;
  Side fillFrom = Side::Left;
  bool keepAspect = false;
  float touchAlpha = 0;  // touches go through where the sprite's alpha is below this
  bool isSolid = false;  // its sprite has no holes: while it fills the screen, nothing behind it is drawn

  float FillAmount() const { return m_fillAmount; }
  void SetFillAmount(float amount);  // kept within 0..1
  // The filled part of its rectangle, as convex pieces.
  std::vector<Polygon> FilledPieces() const;

  Ref<Texture> MainTexture() const override;
  void Build(UiMesh& mesh) const override;
  bool IsTouchedAt(Vec2 local) const override;

  static void Fields(auto&& field) {
    field(Names<&Image::sprite>, Optional);
    field(Names<&Image::draw, &Image::fill, &Image::fillFrom>);
    field(Names<&Image::m_fillAmount>, &Image::KeepInRange);
    field(Names<&Image::keepAspect, &Image::touchAlpha, &Image::isSolid>);
    field(Names<&Image::overrideSprite>, Optional);
    Graphic::Fields(field);
  }

 private:
  const Sprite* Shown() const { return overrideSprite ? overrideSprite.Get() : sprite.Get(); }
  Rect DrawnArea() const;
  void BuildSliced(UiMesh& mesh, const Sprite& shown) const;
  void BuildFilled(UiMesh& mesh, const Rect& uv) const;
  void KeepInRange() { SetFillAmount(m_fillAmount); }

  float m_fillAmount = 1;
};

struct TextureImage : Graphic {
  Ref<Texture> texture;
  Rect uv{{0, 0}, {1, 1}};

  Ref<Texture> MainTexture() const override { return texture; }
  void Build(UiMesh& mesh) const override;

  static void Fields(auto&& field) {
    field(Names<&TextureImage::texture>, Optional);
    field(Names<&TextureImage::uv>);
    Graphic::Fields(field);
  }
};

// Its descendants show and are touched only in its Image's filled part; without an Image, in its rectangle.
struct Mask : Component {};

// Changes the mesh of the graphic beside it. Several effects act in component order, if they are enabled.
struct UiEffect : Component {
  virtual void Change(UiMesh& mesh) const = 0;
};

struct Shadow : UiEffect {
  Color color{0, 0, 0, 0.5f};
  Vec2 offset{2, -2};
  float spread = 0;  // above 0: eight shadows on a circle of this radius around `offset`; if that is 0, an outline

  void Change(UiMesh& mesh) const override;
  static void Fields(auto&& field) { field(Names<&Shadow::color, &Shadow::offset, &Shadow::spread>); }
};

struct GreyOut : UiEffect {
  float amount = 1;

  void Change(UiMesh& mesh) const override;
  static void Fields(auto&& field) { field(Names<&GreyOut::amount>); }
};

// A burst of particles around its pivot.
class UiParticles : public Graphic {
 public:
  Ref<Sprite> sprite;
  int count = 12;
  float speed = 200, size = 16, seconds = 0.5f;

  void Play();
  void Stop();

  Ref<Texture> MainTexture() const override;
  void Build(UiMesh& mesh) const override;

  static void Fields(auto&& field) {
    field(Names<&UiParticles::sprite>, Optional);
    field(Names<&UiParticles::count, &UiParticles::speed, &UiParticles::size, &UiParticles::seconds, &UiParticles::Play,
                &UiParticles::Stop>);
    Graphic::Fields(field);
  }

 private:
  double m_startedAt = -1;  // below 0: it doesn't play
  int m_burst = 0;
};

}  // namespace engine
