#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>
#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
struct Sprite;
}

namespace game {

// Colours and pictures by key, filled in templates.
struct ColorsMap {
  struct ColorData {
    std::string id;
    engine::Color color;
    static void Fields(auto&& field) { field(Names<&ColorData::id, &ColorData::color>); }
  };
  std::vector<ColorData> colorsMap;
  Color GetColor(std::string_view id, Color otherwise = {}) const;
  static void Fields(auto&& field) { field(Names<&ColorsMap::colorsMap>); }
};

struct SpritesMap {
  struct SpriteData {
    std::string id;
    Ref<engine::Sprite> sprite;
    static void Fields(auto&& field) { field(Names<&SpriteData::id, &SpriteData::sprite>); }
  };
  std::vector<SpriteData> spritesMap;
  Ref<Sprite> GetSprite(std::string_view id) const;
  static void Fields(auto&& field) { field(Names<&SpritesMap::spritesMap>); }
};

// Icons that the server names. There while the lobby is.
struct IconLoader {
  static void CreateInstance();
  static void Dispose();
  static Ref<Sprite> GetIcon(std::string_view id);  // none: no such icon, or no lobby
};

class AvatarObject : public Component {  // one of the avatars to choose from
 public:
  void Init(Ref<engine::Sprite>, int id, std::function<void()> clicked);
  void SetSelected(bool);
  int Id() const;
  Ref<engine::Sprite> Sprite() const;
};

}  // namespace game
