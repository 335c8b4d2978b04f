#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Image;
class Text;
class Texture;
struct TextureImage;
}  // namespace engine

namespace game {

// Base of signs that show the rounds of the gun in hand: those in its clip, and the rest.
class AbstractAmmoInfo : public Component {
 public:
  virtual void SetValues(int clip, int clipSize, int rest);  // rest: -1 if unlimited
  virtual void SetIconImage(Ref<Texture>) {}
  virtual void AnimateReloading(float /*seconds*/) {}
  virtual void StopReloadingAnimation() {}

  static void Fields(auto&& field) { field(Names<&AbstractAmmoInfo::m_currentAmmo, &AbstractAmmoInfo::m_restAmmo>); }

 private:
  Ref<Text> m_currentAmmo, m_restAmmo;
};

// A bar and numbers. During a reload the bar fills, and the numbers stay as they are until its end.
class AmmoInfo final : public AbstractAmmoInfo {
 public:
  void SetValues(int clip, int clipSize, int rest) override;
  void AnimateReloading(float seconds) override;
  void StopReloadingAnimation() override;

  void OnFrame() override;
  static void Fields(auto&& field) {
    AbstractAmmoInfo::Fields(field);
    field(Names<&AmmoInfo::m_ammoBar>);
  }

 private:
  void Draw();

  Ref<Image> m_ammoBar;
  int m_clip = 0, m_clipSize = 0, m_rest = 0;
  float m_reloadSeconds = 0;  // 0: no reload is under way
};

// On a CircleJoystick: the rounds and the picture of the gun in hand, and a wheel that turns during a reload.
class CircleMenuAmmoInfo final : public AbstractAmmoInfo {
 public:
  void SetIconImage(Ref<Texture> texture) override;
  void AnimateReloading(float seconds) override;
  void StopReloadingAnimation() override;

  static void Fields(auto&& field) {
    AbstractAmmoInfo::Fields(field);
    field(Names<&CircleMenuAmmoInfo::m_rotator, &CircleMenuAmmoInfo::m_iconImage>);
  }

 private:
  Ref<SceneObject> m_rotator;
  Ref<TextureImage> m_iconImage;
};

}  // namespace game
