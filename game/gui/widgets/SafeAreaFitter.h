#pragma once
#include <optional>

#include "engine/assets/Record.h"
#include "engine/core/Math.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Keeps its rectangle clear of notches and round corners, whichever way the phone is turned.
class SafeAreaFitter : public Component {
 public:
  enum class TargetPlatforms { All, Android, IOS };

  void OnFrame() override;
  static void Fields(auto&& field) {
    field(Names<&SafeAreaFitter::m_platforms, &SafeAreaFitter::m_fitHorizontaly, &SafeAreaFitter::m_fitVerticaly>);
  }

 private:
  Rect ProvideSafeArea(Vec2 screen) const;

  TargetPlatforms m_platforms = TargetPlatforms::All;
  bool m_fitHorizontaly = true, m_fitVerticaly = true;
};

}  // namespace game
