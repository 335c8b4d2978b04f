#include "engine/render/Texture.h"

#include <zlib.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/render/gpu/Gpu.h"

// Replaces stb's own compression, which makes files 1.5 times as large.
static unsigned char* Compress(unsigned char* bytes, int count, int* compressedCount, int /*quality*/) {
  uLongf size = compressBound(uLong(count));
  auto* compressed = static_cast<unsigned char*>(std::malloc(size));  // stb frees it
  compress(compressed, &size, bytes, uLong(count));
  *compressedCount = int(size);
  return compressed;
}
#define STBIW_ZLIB_COMPRESS Compress
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>

namespace engine {

namespace {

bool HoldsFloats(Format format) {
  return format == Format::R11G11B10F || format == Format::RGBA16F || format == Format::RGBA32F ||
         format == Format::R16F;
}

std::size_t TexelBytes(Format format) { return format == Format::R8 ? 1 : HoldsFloats(format) ? 16 : 4; }

struct Pool {
  struct Spare {
    Ref<Texture> texture;
    std::uint64_t since;
  };
  std::vector<Spare> spares;

  Pool() { Engine::Current().At(Phase::Draw) += {this, &Pool::DropUnused}; }

  // Forgets textures that nobody has borrowed for a second. Sizes change with the window and the quality level, so they
  // won't be needed again.
  void DropUnused() {
    std::erase_if(spares, [](Spare& spare) {
      if (Clock::Frame() - spare.since < 60) return false;
      if (spare.texture) spare.texture->Destroy();
      return true;
    });
  }
};
Global<Pool> pool;

struct TextureDocument : Texture, TextureSettings {
  void OnLoad() override { Reset(*this); }
  static void Fields(auto&& field) { TextureSettings::Fields(field); }
};
const Registered<TextureDocument> registered("Texture");

}  // namespace

TextureSettings Texture::Possible(TextureSettings settings) {
  settings.width = std::clamp(settings.width, 1, LargestSide);
  settings.height = std::clamp(settings.height, 1, LargestSide);
  settings.samples = std::clamp(settings.samples, 1, 4);
  return settings;
}

Texture::Texture() = default;
Texture::~Texture() = default;

Texture& Texture::Create(const TextureSettings& settings) {
  auto& texture = MakeAsset<Texture>();
  texture.Reset(settings);
  return texture;
}

void Texture::Reset(const TextureSettings& settings) {
  Release();
  m_settings = Possible(settings);
}

Ref<Texture> Texture::Borrow(const TextureSettings& settings) {
  auto& spares = pool->spares;
  const auto fits = [wanted = Possible(settings)](const Pool::Spare& spare) {
    return spare.texture && spare.texture->Settings() == wanted;
  };
  const auto found = std::find_if(spares.begin(), spares.end(), fits);
  if (found == spares.end()) return Create(settings);
  const Ref<Texture> texture = found->texture;
  spares.erase(found);
  return texture;
}

void Texture::Return(Ref<Texture> texture) {
  if (texture) pool->spares.push_back({texture, Clock::Frame()});
}

void Texture::Write(std::span<const std::uint8_t> channels) {
  Write(0, 0, m_settings.width, m_settings.height, channels);
}

void Texture::Write(int x, int y, int width, int height, std::span<const std::uint8_t> channels) {
  const std::size_t texel = TexelBytes(m_settings.format), row = texel * std::max(width, 0);
  const bool inside =
      x >= 0 && y >= 0 && width >= 0 && height >= 0 && width <= m_settings.width - x && height <= m_settings.height - y;
  if (!inside || texel == 16 || channels.size() != row * height) {
    return Log::Error("Texture " + name + ": a part of another size or format was written");
  }
  if (m_memory) return m_memory->Upload(x, y, width, height, channels.data());
  m_written.resize(texel * m_settings.width * m_settings.height);
  for (int i = 0; i < height; ++i) {
    std::memcpy(&m_written[texel * (std::size_t(y + i) * m_settings.width + x)], &channels[row * i], row);
  }
}

void Texture::Write(std::span<const Color> colors) {
  if (!HoldsFloats(m_settings.format) || colors.size() != std::size_t(m_settings.width) * m_settings.height) {
    return Log::Error("Texture " + name + ": colours of another size or format were written");
  }
  if (m_memory) return m_memory->Upload(0, 0, m_settings.width, m_settings.height, colors.data());
  m_written.resize(colors.size_bytes());
  std::memcpy(m_written.data(), colors.data(), colors.size_bytes());
}

TextureMemory& Texture::Memory() const {
  if (m_memory) return *m_memory;
  m_memory = std::make_unique<TextureMemory>(m_settings);
  const std::vector<std::uint8_t> written = std::exchange(m_written, {});
  if (!written.empty()) m_memory->Upload(0, 0, m_settings.width, m_settings.height, written.data());
  return *m_memory;
}

std::vector<std::uint8_t> Texture::Read() const {
  std::vector<std::uint8_t> all(std::size_t(4) * m_settings.width * m_settings.height);
  if (m_memory && m_settings.format != Format::Shadow) {
    GLint drawing;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &drawing);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_memory->ReadFrame());
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, m_settings.width, m_settings.height, GL_RGBA, GL_UNSIGNED_BYTE, all.data());
    glBindFramebuffer(GL_FRAMEBUFFER, drawing);
  } else if (m_written.empty()) {
    return all;
  } else if (HoldsFloats(m_settings.format)) {
    for (std::size_t i = 0; i < all.size(); ++i) {
      float channel;
      std::memcpy(&channel, &m_written[i * sizeof channel], sizeof channel);
      all[i] = std::uint8_t(std::clamp(channel, 0.f, 1.f) * 255 + 0.5f);
    }
  } else if (m_settings.format == Format::R8) {
    for (std::size_t i = 0; i < m_written.size(); ++i) {
      all[4 * i] = m_written[i];
      all[4 * i + 3] = 255;
    }
  } else {
    all = m_written;
  }
  return all;
}

std::string Texture::ToPng(Alpha wanted) const {
  std::vector<std::uint8_t> all = Read();
  for (std::size_t i = 0; i < all.size(); i += 4) {  // here colours are multiplied by alpha, in a PNG they aren't
    const int alpha = wanted == Alpha::Keep ? all[i + 3] : 255;
    all[i + 3] = std::uint8_t(alpha);
    if (alpha == 255 || alpha == 0) continue;
    for (std::size_t c = i; c < i + 3; ++c) all[c] = std::uint8_t(std::min(255, (all[c] * 255 + alpha / 2) / alpha));
  }
  std::string png;
  const auto append = [](void* to, void* bytes, int count) {
    static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), count);
  };
  const int row = 4 * m_settings.width;
  const std::uint8_t* top = all.data() + std::size_t(row) * (m_settings.height - 1);
  stbi_write_force_png_filter = 0;  // without filters flat colours take less room
  stbi_write_png_to_func(append, &png, m_settings.width, m_settings.height, 4, top, -row);
  return png;
}

void Texture::Settle() {
  if (m_memory) m_memory->Settle();
}

void Texture::Release() {
  m_memory.reset();
  m_written = {};
}

}  // namespace engine
