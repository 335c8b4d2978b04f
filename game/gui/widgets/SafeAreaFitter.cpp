#include "engine/assets/Record.h"
#include "engine/core/Device.h"
#include "engine/ui/UiRect.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Keeps its rectangle clear of notches and round corners, whichever way the phone is turned.
class SafeAreaFitter final : public Component {
 public:
  enum class TargetPlatforms { All, Android, IOS };

  void OnFrame() override {
    if (m_platforms == TargetPlatforms::IOS) return;
    const Vec2 screen(Device::Current().screenWidth, Device::Current().screenHeight);
    const Rect safe = ProvideSafeArea(screen);
    RectOf(Object())->SetAnchors(safe.min / screen, (safe.min + safe.size) / screen);
  }
  static void Fields(auto&& field) {
    field(Names<&SafeAreaFitter::m_platforms, &SafeAreaFitter::m_fitHorizontaly, &SafeAreaFitter::m_fitVerticaly>);
  }

 private:
  Rect ProvideSafeArea(Vec2 screen) const {
    Rect safe = Device::Current().safeArea;
    if (!m_fitHorizontaly) {
      safe.min.x = 0;
      safe.size.x = screen.x;
    }
    if (!m_fitVerticaly) {
      safe.min.y = 0;
      safe.size.y = screen.y;
    }
    return safe;
  }

  TargetPlatforms m_platforms = TargetPlatforms::All;
  bool m_fitHorizontaly = true, m_fitVerticaly = true;
};

const Registered<SafeAreaFitter> registered;

}  // namespace
}  // namespace game
