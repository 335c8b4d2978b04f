#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

class RadarEffectController;

// Marks opponents of this client's player.
class Radar final : public BaseGameObject {
 public:
  bool TryScan(float maxDistance, float seconds, bool showEffect) const;  // false: nobody is near

  static void Fields(auto&& field) { field(Names<&Radar::m_fxController>, Optional); }

 private:
  Ref<RadarEffectController> m_fxController;
};

}  // namespace game
