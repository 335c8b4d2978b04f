#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Math.h"

namespace engine {

enum class Format : std::uint8_t {
  RGBA8,
  R8,
  RGB565,
  RGB10A2,
  R11G11B10F,
  RGBA16F,
  RGBA32F,
  R16F,
  Shadow
};  // Shadow: depth to compare with
struct TextureSettings {
  int width = 1, height = 1;
  Format format = Format::RGBA8;
  int depthBits = 0;  // 0, 16, 32
  int samples = 1;    // above 4 counts as 4; joined by itself when the texture is read
  bool smooth = true, repeat = false;
};
class Texture : public Asset {
 public:
  static Texture& Create(const TextureSettings&);  // the owner destroys it
  static Ref<Texture> Borrow(const TextureSettings&);
  static void Return(Ref<Texture>);  // pool; what it holds is undefined
  const TextureSettings& Settings() const;
  void Write(std::span<const std::uint8_t> channels);  // 8 bits each, rows from the bottom; the whole texture
  void Write(int x, int y, int width, int height, std::span<const std::uint8_t> channels);
  void Write(std::span<const Color>);  // for float formats
  std::vector<std::uint8_t> Read() const;
  std::string ToPng() const;  // RGBA8, rows from the bottom; PNG as usual
  void Release();             // gives the memory back until it is drawn into again
};

}  // namespace engine
