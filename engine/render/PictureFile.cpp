#include <algorithm>
#include <memory>

#include "engine/assets/Record.h"
#include "engine/core/Log.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#define STBI_NO_HDR
#define STBI_NO_LINEAR
#define STBI_MAX_DIMENSIONS 4096
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#pragma clang diagnostic pop

namespace engine {

namespace {

struct Picture {
  int width = 0, height = 0;
  std::unique_ptr<stbi_uc, void (*)(void*)> channels{nullptr, stbi_image_free};
};

Picture Decode(std::string_view bytes) {
  Picture picture;
  stbi_set_flip_vertically_on_load_thread(true);
  const auto* from = reinterpret_cast<const stbi_uc*>(bytes.data());
  int channels;
  picture.channels.reset(stbi_load_from_memory(from, int(bytes.size()), &picture.width, &picture.height, &channels, 4));
  return picture;
}

void MultiplyByAlpha(std::span<std::uint8_t> channels) {
  for (std::size_t i = 0; i < channels.size(); i += 4) {
    const int alpha = channels[i + 3];
    if (alpha == 255) continue;
    for (std::size_t c = i; c < i + 3; ++c) channels[c] = alpha ? std::uint8_t((channels[c] * alpha + 127) / 255) : 0;
  }
}

// Gives the texture, and the sprite that shows all of it.
std::vector<Tracked*> LoadPicture(std::string_view path, std::string_view bytes) {
  const Picture picture = Decode(bytes);
  if (!picture.channels) {
    Log::Error("Picture " + std::string(path) + ": " + stbi_failure_reason());
    return {};
  }
  Texture& texture = Texture::Create({.width = picture.width, .height = picture.height});
  const std::span channels(picture.channels.get(), std::size_t(4) * picture.width * picture.height);
  MultiplyByAlpha(channels);
  texture.Write(channels);

  Sprite& sprite = MakeAsset<Sprite>();
  sprite.texture = texture;
  sprite.OnLoad();
  return {&texture, &sprite};
}
const AssetLoader loader("png", LoadPicture);

}  // namespace

}  // namespace engine
