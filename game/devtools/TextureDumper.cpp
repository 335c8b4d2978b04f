#include "game/devtools/TextureDumper.h"

#include "engine/assets/Asset.h"
#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

void TextureDumper::Dump(const Texture& texture, const std::filesystem::path& file) {
  if (!WriteFile(file, texture.ToPng())) return CinderLog::LogError("{0} can't be written", file.string());
  CinderLog::Log("The texture is in {0}", file.string());
}

void TextureDumper::DumpResource(std::string_view path) {
  const auto texture = Resources::Load<Texture>(path);
  if (!texture) return CinderLog::LogError("There is no texture {0}", path);
  Dump(*texture, Folders::Data() / "Textures" / (std::string(path) + ".png"));
}

static const Registered<TextureDumper> registered;

}  // namespace game
