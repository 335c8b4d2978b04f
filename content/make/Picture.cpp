#include "content/make/Picture.h"

#include <algorithm>
#include <cmath>
#include <limits>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#pragma clang diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace make {

using engine::Color;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr int Samples = 3;  // in each row and column of a pixel
constexpr int ShadowSize = 1024;
constexpr float Nothing = -std::numeric_limits<float>::max();

struct Triangle {
  Vec3 corners[3];
  Vec3 normal;
  Vec3 color{0};
};

Vec3 Squared(const Color& color) { return {color.r * color.r, color.g * color.g, color.b * color.b}; }

// Turns places of the shape into places of the picture, by the picture's axes and size.
struct Frame {
  Vec3 right, up, back;  // back: towards the looker
  Vec2 middle{0};
  float pixelsPerMetre = 1;
  int width = 0, height = 0;

  Frame(Vec3 eye, int w, int h) : back(glm::normalize(eye)), width(w), height(h) {
    const Vec3 above = std::abs(back.y) > 0.999f ? Vec3(0, 0, 1) : Vec3(0, 1, 0);
    right = glm::normalize(glm::cross(back, above));
    up = glm::cross(right, back);
  }
  Vec2 Flat(Vec3 p) const { return {glm::dot(p, right), glm::dot(p, up)}; }
  Vec3 ToPixels(Vec3 p) const {
    const Vec2 at = (Flat(p) - middle) * pixelsPerMetre;
    return {float(width) / 2 + at.x, float(height) / 2 - at.y, glm::dot(p, back)};
  }
  void FitIn(const std::vector<Triangle>& triangles, float margin) {
    Vec2 low(std::numeric_limits<float>::max()), high(Nothing);
    for (const Triangle& triangle : triangles) {
      for (const Vec3 corner : triangle.corners) {
        low = glm::min(low, Flat(corner));
        high = glm::max(high, Flat(corner));
      }
    }
    middle = (low + high) / 2.f;
    const Vec2 size = glm::max(high - low, Vec2(0.001f));
    pixelsPerMetre = margin * std::min(float(width) / size.x, float(height) / size.y);
  }
};

// Calls `visit(x, y, depth)` for each pixel whose middle the triangle covers.
template <class F> void Scan(const Vec3 (&p)[3], int width, int height, F visit) {
  const float area = (p[1].x - p[0].x) * (p[2].y - p[0].y) - (p[2].x - p[0].x) * (p[1].y - p[0].y);
  if (std::abs(area) < 1e-6f) return;
  const auto range = [](float a, float b, float c, int size) {
    return std::pair(std::max(0, int(std::floor(std::min({a, b, c})))),
                     std::min(size - 1, int(std::ceil(std::max({a, b, c})))));
  };
  const auto [left, right] = range(p[0].x, p[1].x, p[2].x, width);
  const auto [top, bottom] = range(p[0].y, p[1].y, p[2].y, height);
  for (int y = top; y <= bottom; y++) {
    for (int x = left; x <= right; x++) {
      const float px = float(x) + 0.5f, py = float(y) + 0.5f;
      const float b = ((p[2].y - p[0].y) * (px - p[0].x) - (p[2].x - p[0].x) * (py - p[0].y)) / area;
      const float c = ((p[1].x - p[0].x) * (py - p[0].y) - (p[1].y - p[0].y) * (px - p[0].x)) / area;
      if (b < 0 || c < 0 || b + c > 1) continue;
      visit(x, y, p[0].z + b * (p[1].z - p[0].z) + c * (p[2].z - p[0].z));
    }
  }
}

void AddFigure(const Figure& figure, std::vector<Triangle>& into) {
  const engine::MeshData& mesh = *figure.mesh;
  const Vec3 paint = Squared(figure.paint.value_or(Color{}));
  for (std::size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
    const engine::Vertex* v[3];
    for (std::size_t k = 0; k < 3; k++) v[k] = &mesh.vertices[mesh.indices[i + k]];
    Triangle triangle{.corners = {v[0]->position, v[1]->position, v[2]->position}};
    triangle.normal = engine::Normalized(
        glm::cross(triangle.corners[1] - triangle.corners[0], triangle.corners[2] - triangle.corners[0]));
    for (const engine::Vertex* corner : v) {
      const auto share = [&](int shift) { return float(corner->rgba >> shift & 255) / 255; };
      triangle.color += glm::mix(Squared({share(0), share(8), share(16)}), paint, figure.paint ? share(24) : 0) / 3.f;
    }
    into.push_back(triangle);
  }
}

// How much of the sun reaches a place.
class Shadow {
 public:
  Shadow(const std::vector<Triangle>& triangles, Vec3 sun)
      : m_frame(sun, ShadowSize, ShadowSize), m_depth(ShadowSize * ShadowSize, Nothing) {
    m_frame.FitIn(triangles, 0.98f);
    for (const Triangle& triangle : triangles) {
      const Vec3 p[] = {m_frame.ToPixels(triangle.corners[0]), m_frame.ToPixels(triangle.corners[1]),
                        m_frame.ToPixels(triangle.corners[2])};
      Scan(p, ShadowSize, ShadowSize, [&](int x, int y, float depth) {
        float& known = m_depth[std::size_t(y * ShadowSize + x)];
        known = std::max(known, depth);
      });
    }
  }
  float Light(Vec3 place) const {
    const Vec3 at = m_frame.ToPixels(place);
    const float bias = 3 / m_frame.pixelsPerMetre;
    int lit = 0;
    for (int dy = -1; dy <= 1; dy++)
      for (int dx = -1; dx <= 1; dx++) {
        const int x = int(at.x) + dx * 2, y = int(at.y) + dy * 2;
        const bool inside = x >= 0 && y >= 0 && x < ShadowSize && y < ShadowSize;
        lit += !inside || m_depth[std::size_t(y * ShadowSize + x)] < at.z + bias;
      }
    return float(lit) / 9;
  }

 private:
  Frame m_frame;
  std::vector<float> m_depth;
};

struct Sample {
  float depth = Nothing;
  const Triangle* triangle = nullptr;
};

class Painter {
 public:
  Painter(const std::vector<Figure>& figures, const View& view)
      : m_view(view), m_frame(view.eye, view.width * Samples, view.height * Samples) {
    for (const Figure& figure : figures) AddFigure(figure, m_triangles);
    m_frame.FitIn(m_triangles, 0.9f);
    if (view.metres) m_frame.pixelsPerMetre = float(m_frame.height) / *view.metres;
    if (view.middle) m_frame.middle = m_frame.Flat(*view.middle);
    m_samples.resize(std::size_t(m_frame.width) * std::size_t(m_frame.height));
  }

  Picture Paint() {
    for (const Triangle& triangle : m_triangles) {
      if (glm::dot(triangle.normal, m_frame.back) <= 0) continue;
      const Vec3 p[] = {m_frame.ToPixels(triangle.corners[0]), m_frame.ToPixels(triangle.corners[1]),
                        m_frame.ToPixels(triangle.corners[2])};
      Scan(p, m_frame.width, m_frame.height, [&](int x, int y, float depth) {
        Sample& sample = SampleAt(x, y);
        if (depth > sample.depth) sample = {depth, &triangle};
      });
    }
    const Vec3 sun = glm::normalize(m_frame.back * 0.7f + m_frame.up * 1.f - m_frame.right * 0.6f);
    const Shadow shadow(m_triangles, glm::normalize(Vec3(sun.x, std::max(sun.y, 0.6f), sun.z)));
    Picture picture(m_view.width, m_view.height, {0, 0, 0, 0});
    for (int y = 0; y < m_view.height; y++)
      for (int x = 0; x < m_view.width; x++) picture.At(x, y) = Pixel(x, y, sun, shadow);
    return picture;
  }

 private:
  Sample& SampleAt(int x, int y) { return m_samples[std::size_t(y) * std::size_t(m_frame.width) + std::size_t(x)]; }

  Color Pixel(int x, int y, Vec3 sun, const Shadow& shadow) {
    Vec3 sum(0);
    float covered = 0;
    for (int sy = 0; sy < Samples; sy++) {
      for (int sx = 0; sx < Samples; sx++) {
        const int px = x * Samples + sx, py = y * Samples + sy;
        const std::optional<Vec3> light = LightAt(px, py, sun, shadow);
        if (light) sum += *light;
        covered += light.has_value();
      }
    }
    if (covered == 0) return {0, 0, 0, 0};
    const Vec3 color = glm::min(sum / covered, Vec3(1));
    return {std::sqrt(color.x), std::sqrt(color.y), std::sqrt(color.z), covered / (Samples * Samples)};
  }

  std::optional<Vec3> LightAt(int x, int y, Vec3 sun, const Shadow& shadow) {
    const Sample& sample = SampleAt(x, y);
    if (!sample.triangle) return m_view.background ? std::optional(Squared(*m_view.background)) : std::nullopt;

    const Triangle& triangle = *sample.triangle;
    const Vec2 flat = (Vec2(float(x) + 0.5f - float(m_frame.width) / 2, float(m_frame.height) / 2 - float(y) - 0.5f)) /
                          m_frame.pixelsPerMetre +
                      m_frame.middle;
    const Vec3 place = m_frame.right * flat.x + m_frame.up * flat.y + m_frame.back * sample.depth;
    const float direct = std::max(0.f, glm::dot(triangle.normal, sun)) * shadow.Light(place + triangle.normal * 0.01f);
    const Vec3 sky = glm::mix(Vec3(0.33f, 0.29f, 0.27f), Vec3(0.55f, 0.61f, 0.77f), triangle.normal.y * 0.5f + 0.5f);
    const float rim = std::pow(1 - std::max(0.f, glm::dot(triangle.normal, m_frame.back)), 3.f) * 0.12f;
    return triangle.color * (sky * 0.62f + Vec3(1, 0.95f, 0.86f) * direct * 0.95f) + rim;
  }

  const View& m_view;
  Frame m_frame;
  std::vector<Triangle> m_triangles;
  std::vector<Sample> m_samples;
};

}  // namespace

Picture::Picture(int width, int height, const Color& color)
    : m_width(width), m_height(height), m_pixels(std::size_t(width) * std::size_t(height), color) {}

std::string Picture::ToPng() const {
  std::vector<unsigned char> bytes;
  bytes.reserve(m_pixels.size() * 4);
  for (const Color& pixel : m_pixels)
    for (const float value : {pixel.r, pixel.g, pixel.b, pixel.a})
      bytes.push_back((unsigned char)(std::lround(value * 255)));
  stbi_write_force_png_filter = 0;  // without filters the files are smaller, and read in half the time
  std::string png;
  stbi_write_png_to_func(
      [](void* into, void* data, int size) {
        static_cast<std::string*>(into)->append(static_cast<char*>(data), std::size_t(size));
      },
      &png, m_width, m_height, 4, bytes.data(), m_width * 4);
  return png;
}

Picture Draw(const std::vector<Figure>& figures, const View& view) { return Painter(figures, view).Paint(); }

}  // namespace make
