#include "game/gui/widgets/SafeAreaFitter.h"

#include "engine/core/Device.h"
#include "engine/ui/UiRect.h"

namespace game {

void SafeAreaFitter::OnFrame() {
  UiRect* rect = RectOf(Object());
  if (!rect || m_platforms == TargetPlatforms::IOS) return;
  const Device& device = Device::Current();
  const Vec2 screen(device.screenWidth, device.screenHeight);
  const Rect safe = ProvideSafeArea(screen);
  const Vec2 min = safe.min / screen, max = (safe.min + safe.size) / screen;
  if (rect->AnchorMin() != min || rect->AnchorMax() != max) rect->SetAnchors(min, max);
}

Rect SafeAreaFitter::ProvideSafeArea(Vec2 screen) const {
  Rect safe = Device::Current().safeArea;
  if (!m_fitHorizontaly) safe.min.x = 0, safe.size.x = screen.x;
  if (!m_fitVerticaly) safe.min.y = 0, safe.size.y = screen.y;
  return safe;
}

static const Registered<SafeAreaFitter> registered;

}  // namespace game
