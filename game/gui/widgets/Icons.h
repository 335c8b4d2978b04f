#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace engine {
class Image;
class Text;
struct Sprite;
}  // namespace engine

namespace game {

// Maps from keys to colours, pictures and widgets. Templates fill these maps; of two equal keys the first counts.
struct ColorsMap {
  struct ColorData {
    std::string id;
    engine::Color color;
  };
  std::vector<ColorData> colorsMap;

  Color GetColor(std::string_view id, Color otherwise = {}) const;  // unknown id: gives `otherwise`, and logs an error
  Color operator[](std::string_view id) const { return GetColor(id); }
};

struct SpritesMap {
  struct SpriteData {
    std::string id;
    Ref<engine::Sprite> sprite;
  };
  std::vector<SpriteData> spritesMap;

  Ref<engine::Sprite> GetSprite(std::string_view id) const;  // unknown id: gives null, and logs a warning
  Ref<engine::Sprite> operator[](std::string_view id) const { return GetSprite(id); }
};

struct ImageByKey {
  std::string key;
  Ref<engine::Image> image;
};
struct TextByKey {
  std::string key;
  Ref<engine::Text> text;
};

// Icons that the server names. The lobby loads them as it opens.
struct IconLoader {
  static void CreateInstance();
  static void Dispose();
  static Ref<engine::Sprite> GetIcon(std::string_view id);  // null: no such icon
};

}  // namespace game
