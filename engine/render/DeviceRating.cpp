#include "engine/core/Engine.h"
#include "engine/render/Pipeline.h"
#include "engine/render/Window.h"
#include "engine/render/gpu/Gpu.h"

namespace engine {

namespace {
const Registered<DeviceRating> registered;
}

void DeviceRating::Detect() { m_rating = Gpu::Current() && !Gpu::Current()->isSoftware ? 1 : 0.3f; }

void DeviceRating::OnFrame() {
  if (!overlay || Clock::Frame() % 30) return;
  const int tenths = int(Clock::SmoothFrameTime() * 10'000);
  Window::SetTitle("Cinderholt  " + std::to_string(tenths / 10) + "." + std::to_string(tenths % 10) + " ms");
}

}  // namespace engine
