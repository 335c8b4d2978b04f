#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/render/Texture.h"
#include "engine/render/drawing/RenderWorld.h"

namespace engine {

// Collects pictures of the last drawn frame, half as large, up to four in a row: so one sheet shows a movement.
class PictureSheet {
 public:
  explicit PictureSheet(int count) : m_count(count) {}

  void Add(std::string name = {}) {
    m_names.push_back(std::move(name));
    const Texture& screen = RenderWorld::Current().Screen();
    const int width = screen.Settings().width / 2, height = screen.Settings().height / 2;
    if (!m_sheet) Begin(width, height);
    const std::vector<std::uint8_t> from = screen.Read();
    std::vector<std::uint8_t> half(std::size_t(width * height * 4), 255);
    for (std::size_t i = 0; i < half.size(); ++i) {
      const std::size_t pixel = i / 4, row = std::size_t(width) * 8;
      const std::size_t first = pixel / width * 2 * row + pixel % width * 8 + i % 4;
      if (i % 4 < 3)
        half[i] = std::uint8_t((from[first] + from[first + 4] + from[first + row] + from[first + row + 4]) / 4);
    }
    const int place = static_cast<int>(m_names.size()) - 1;
    m_sheet->Write(place % m_columns * width, (m_rows - 1 - place / m_columns) * height, width, height, half);
  }
  std::string ToPng() const { return m_sheet->ToPng(); }
  // With only 32 shades of each colour: half as many bytes, for files that are kept.
  std::string ToSmallPng() const {
    const int width = m_sheet->Settings().width, height = m_sheet->Settings().height;
    std::vector<std::uint8_t> colours = m_sheet->Read();
    for (std::uint8_t& colour : colours) colour = std::uint8_t((colour * 31 + 127) / 255 * 255 / 31);
    const Ref<Texture> rounded = Texture::Create({.width = width, .height = height});
    rounded->Write(0, 0, width, height, colours);
    return rounded->ToPng();
  }
  const Texture& Picture() const { return *m_sheet; }
  // The name of the picture that has this pixel of the sheet, counted from its lower left corner.
  const std::string& NameAt(int x, int y) const {
    const int column = x * m_columns / m_sheet->Settings().width, row = y * m_rows / m_sheet->Settings().height;
    return m_names[std::min(std::size_t((m_rows - 1 - row) * m_columns + column), m_names.size() - 1)];
  }

 private:
  void Begin(int width, int height) {
    m_columns = std::clamp(Texture::LargestSide / width, 1, std::min(m_count, 4));
    m_rows = (m_count + m_columns - 1) / m_columns;
    m_sheet = Texture::Create({.width = width * m_columns, .height = height * m_rows});
  }

  const int m_count;
  int m_rows = 0, m_columns = 0;
  std::vector<std::string> m_names;
  Ref<Texture> m_sheet;
};

}  // namespace engine
