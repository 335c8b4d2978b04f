#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Animator;
class CanvasGroup;
class Image;
class UiRect;
}  // namespace engine

namespace game {

struct IWeaponController;

// Shows how far a gun's reload is.
class ReloadingBarController final : public BaseGameObject {
 public:
  void SetWeaponToObserve(Ref<IWeaponController> weapon);  // null: stops observing
  void Show(float seconds);
  void Hide();

  void OnCreate() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = ReloadingBarController;
    field(Names<&T::m_fromAngle, &T::m_toAngle, &T::m_rotateable, &T::m_filledImage, &T::m_group>);
    field(Names<&T::m_animator>, Optional);
  }

 private:
  void OnReloadStarted();
  void OnReloadingStopped(bool aborted, bool aimed);
  void SetProgress(float progress);

  float m_fromAngle = 0, m_toAngle = 0;  // degrees of the needle
  Ref<UiRect> m_rotateable;
  Ref<Image> m_filledImage;
  Ref<CanvasGroup> m_group;
  Ref<Animator> m_animator;  // plays when a reload has ended

  Ref<IWeaponController> m_weaponToObserve;
  float m_progress = 0;
  float m_seconds = 0;  // how long the reload takes; 0: none is under way
};

}  // namespace game
