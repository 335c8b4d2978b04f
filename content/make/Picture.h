// Pictures of shapes, drawn in plain code: the same bytes on every machine, and nobody needs a graphics card to build.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/render/Mesh.h"

namespace make {

struct Figure {
  const engine::MeshData* mesh = nullptr;
  std::optional<engine::Color> paint;  // of the parts that take it; none: their own colour
};

struct View {
  int width = 512, height = 512;
  engine::Vec3 eye{0.6f, 0.4f, 1};          // where the looker stands, seen from the middle
  std::optional<engine::Color> background;  // none: transparent
  std::optional<float> metres;              // height of the picture; none: everything fits in
  std::optional<engine::Vec3> middle;
};

class Picture {
 public:
  Picture(int width, int height, const engine::Color& color);
  engine::Color& At(int x, int y) { return m_pixels[std::size_t(y) * std::size_t(m_width) + std::size_t(x)]; }
  std::string ToPng() const;

 private:
  int m_width, m_height;
  std::vector<engine::Color> m_pixels;
};

Picture Draw(const std::vector<Figure>&, const View&);

}  // namespace make
