#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

namespace engine {

struct Font;
struct TextCache;

// Draws the letters of `text` from left to right. Right-to-left text must have gone through ToVisualOrder before; only
// Arabic without `markup` may come as typed. A Text can't be touched unless `touchable` is set.
class Text : public Graphic {
 public:
  std::string text;  // cut after 4,000 letters
  Ref<Font> font;    // none: "Gui/Font"
  int fontSize = 32;
  Align alignment = Align::TopLeft;
  bool wrap = true;     // false: lines end only at the text's own line breaks
  bool markup = false;  // <b>, <color=#RRGGBB[AA]>, <size=N> and their ends; never for texts of other players
  int minFontSize = 0;  // least size, to which too large a text shrinks before it ends in "…"; 0: it runs over the edge

  Text();
  ~Text() override;

  Vec2 Preferred(float width) const override;
  bool Fits() const;  // within its rectangle
  Ref<Texture> MainTexture() const override;
  void Build(UiMesh& mesh) const override;

  static void Fields(auto&& field) {
    field(Names<&Text::text, &Text::fontSize, &Text::alignment, &Text::wrap, &Text::markup, &Text::minFontSize>);
    field(Names<&Text::font>, Optional);
    Graphic::Fields(field);
  }

 private:
  std::unique_ptr<TextCache> m_cache;
};

// The texts that the last frame has drawn over the scene, back to front.
std::vector<Ref<const Text>> DrawnTexts();

bool IsRightToLeft(char32_t letter);  // Arabic, Hebrew and their like, presentation forms included
// Joins the letters of right-to-left text, and puts them into the order in which they are drawn from left to right.
std::string ToVisualOrder(std::string_view logical);
// Changes Latin, Greek and Cyrillic letters.
std::string ToUpper(std::string_view utf8);

}  // namespace engine
