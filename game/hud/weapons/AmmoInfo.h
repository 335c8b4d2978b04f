#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

// Rounds in the clip and beside it. During a reload the bar fills, and the numbers stay until its end.
class AmmoInfo final : public Component {
 public:
  void SetValues(int clip, int clipSize, int rest);  // rest -1: endless
  void AnimateReloading(float seconds);
  void StopReloadingAnimation();

  void OnFrame() override;
  static void Fields(auto&& field) {
    field(Names<&AmmoInfo::m_currentAmmo, &AmmoInfo::m_restAmmo, &AmmoInfo::m_ammoBar>);
  }

 private:
  void Draw();

  Ref<Text> m_currentAmmo, m_restAmmo;
  Ref<Image> m_ammoBar;
  int m_clip = 0, m_clipSize = 0, m_rest = 0;
  float m_reloadSeconds = 0;  // 0: none under way
};

}  // namespace game
