#pragma once
#include <string>
#include <string_view>

#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

namespace engine {

struct Font;                   // asset: font files in order; a missing glyph comes from the next file
class Text : public Graphic {  // not touchable unless told
 public:
  std::string text;
  Ref<Font> font;
  int fontSize = 32;
  Align alignment = Align::TopLeft;
  bool wrap = true;     // false: one line per line break, running over the edge
  bool markup = false;  // <b>, <color=#RRGGBB[AA]>, <size=N> and their ends; anything else is shown as it is
  int minFontSize = 0;  // above 0: shrinks down to this to fit its rectangle
  Vec2 Preferred(float width) const override;
};
std::string ToVisualOrder(
    std::string_view logical);               // right-to-left text with joined letters, to be drawn left to right
std::string ToUpper(std::string_view utf8);  // Latin, Greek and Cyrillic letters

}  // namespace engine
