#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/ui/Graphic.h"

namespace engine {
namespace {

const Registered<Shadow> registeredShadow;
const Registered<GreyOut> registeredGreyOut;
const Registered<UiParticles> registeredParticles;

constexpr int MostParticles = 500;

UiVertex Moved(UiVertex vertex, Vec2 by, const Color& color) {
  vertex.position += by;
  vertex.rgba = ToRgba({color.r, color.g, color.b, color.a * float(vertex.rgba >> 24) / 255});
  return vertex;
}

}  // namespace

void Shadow::Change(UiMesh& mesh) const {
  constexpr int sides = 8;
  const int copies = spread > 0 ? sides : 1;
  const std::size_t size = mesh.size(), front = copies * size;
  mesh.resize(front + size);
  std::copy_backward(mesh.begin(), mesh.begin() + std::ptrdiff_t(size), mesh.end());
  // At the edge of the shape about half of the copies lie over each other. Each copy is so faint that half of them
  // together are as dark as `color`.
  Color shade = color;
  if (spread > 0) shade.a = 1 - std::pow(1 - std::clamp(color.a, 0.0f, 1.0f), 2.0f / sides);
  for (int copy = 0; copy < copies; ++copy) {
    const float angle = float(copy) * 2 * float(M_PI) / sides;
    const Vec2 by = offset + std::max(spread, 0.0f) * Vec2(std::cos(angle), std::sin(angle));
    for (std::size_t i = 0; i < size; ++i) mesh[copy * size + i] = Moved(mesh[front + i], by, shade);
  }
}

void GreyOut::Change(UiMesh& mesh) const {
  for (UiVertex& vertex : mesh) vertex.grey = std::uint8_t(std::clamp(amount, 0.0f, 1.0f) * 255);
}

void UiParticles::Play() {
  m_startedAt = Clock::Now();
  ++m_burst;
}

void UiParticles::Stop() { m_startedAt = -1; }

Ref<Texture> UiParticles::MainTexture() const { return sprite ? sprite->texture : nullptr; }

// The time alone tells where each particle is, so none is stored.
void UiParticles::Build(UiMesh& mesh) const {
  const float passed = float(Clock::Now() - m_startedAt);
  if (m_startedAt < 0 || !(passed < seconds)) return;
  const float left = 1 - passed / seconds;
  Random random(std::uint64_t(Id()) << 32 | std::uint32_t(m_burst));
  const std::uint32_t rgba = ToRgba({color.r, color.g, color.b, color.a * left});
  const Rect uv = sprite ? sprite->Uv() : Rect{{0, 0}, {1, 1}};
  for (int i = 0; i < std::min(count, MostParticles); ++i) {
    const float angle = random.Between(0, 2 * float(M_PI)), pace = speed * random.Between(0.4f, 1);
    const Vec2 middle = Vec2(std::cos(angle), std::sin(angle)) * pace * passed * (0.5f + 0.5f * left);
    AddRect(mesh, {middle - size * left * 0.5f, Vec2(size * left)}, uv, rgba);
  }
}

}  // namespace engine
