#pragma once
#include <filesystem>
#include <string_view>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Texture;
}

namespace game {

// Writes textures as PNG files. The console says "callfunction TextureDumper DumpResource Textures/NAME".
class TextureDumper final : public Component {
 public:
  static void Dump(const Texture& texture, const std::filesystem::path& file);  // replaces it
  void DumpResource(std::string_view path);                                     // into the data folder

  static void Fields(auto&& field) { field(Names<&TextureDumper::DumpResource>); }
};

}  // namespace game
