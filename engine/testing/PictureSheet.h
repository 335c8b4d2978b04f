#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/render/Texture.h"
#include "engine/render/drawing/RenderWorld.h"

namespace engine {

// Pictures of what was drawn last, half as large, up to four in a row: a movement on one sheet.
class PictureSheet {
 public:
  explicit PictureSheet(int count) : m_count(count) {}

  void Add() {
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
    m_sheet->Write(m_added % m_columns * width, (m_rows - 1 - m_added / m_columns) * height, width, height, half);
    ++m_added;
  }
  std::string ToPng() const { return m_sheet->ToPng(); }

 private:
  void Begin(int width, int height) {
    m_columns = std::clamp(Texture::LargestSide / width, 1, std::min(m_count, 4));
    m_rows = (m_count + m_columns - 1) / m_columns;
    m_sheet = Texture::Create({.width = width * m_columns, .height = height * m_rows});
  }

  const int m_count;
  int m_rows = 0, m_columns = 0, m_added = 0;
  Ref<Texture> m_sheet;
};

}  // namespace engine
