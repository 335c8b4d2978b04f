#pragma once
#include <cstdint>
#include <memory>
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
  Shadow  // a shadow map: shaders compare a depth with it
};

struct TextureSettings {
  int width = 1, height = 1;
  Format format = Format::RGBA8;
  int depthBits = 0;  // 0, 16, 32
  int samples = 1;    // for each pixel, at most 4; reading the texture averages them
  bool smooth = true, repeat = false;

  bool operator==(const TextureSettings&) const = default;
  static void Fields(auto&& field) {
    field(
        Names<&TextureSettings::width, &TextureSettings::height, &TextureSettings::format, &TextureSettings::depthBits,
              &TextureSettings::samples, &TextureSettings::smooth, &TextureSettings::repeat>);
  }
};

struct TextureMemory;

// A picture, or something to draw into. Without a window, too, Read() gives what was written.
class Texture : public Asset {
 public:
  static constexpr int LargestSide = 8192;
  static TextureSettings Possible(TextureSettings);  // what a texture with such settings really gets

  static Texture& Create(const TextureSettings&);  // ends with the engine, unless its owner destroys it before
  Texture();
  ~Texture() override;

  // Takes a texture from a pool; what it holds is undefined.
  static Ref<Texture> Borrow(const TextureSettings&);
  static void Return(Ref<Texture>);

  const TextureSettings& Settings() const { return m_settings; }

  // Writes the whole texture, or a part of it. Rows come from the bottom, with 8 bits each for red, green, blue and
  // alpha, or for red alone if the format is R8.
  void Write(std::span<const std::uint8_t> channels);
  void Write(int x, int y, int width, int height, std::span<const std::uint8_t> channels);
  void Write(std::span<const Color>);  // for float formats

  std::vector<std::uint8_t> Read() const;  // RGBA, 8 bits each, rows from the bottom
  enum class Alpha { Keep, Drop };
  std::string ToPng(Alpha = Alpha::Keep) const;
  void Settle();   // the picture is finished: frees the samples that smoothed its edges
  void Release();  // gives the memory back until it is drawn into again

  TextureMemory& Memory() const;  // for whoever draws: what the graphics card holds of it

 protected:
  void Reset(const TextureSettings&);

 private:
  TextureSettings m_settings;
  mutable std::vector<std::uint8_t> m_written;  // what was written, until the graphics card has it
  mutable std::unique_ptr<TextureMemory> m_memory;
};

}  // namespace engine
