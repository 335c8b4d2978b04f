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

// How far a reload is.
class ReloadingBarController final : public BaseGameObject {
 public:
  void SetWeaponToObserve(Ref<IWeaponController> weapon);  // none: nobody any more
  void Show(float seconds);
  void Hide();

  void OnCreate() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = ReloadingBarController;
    field(Names<&T::m_FromAngle, &T::m_ToAngle, &T::m_Rotateable, &T::m_FilledImage, &T::m_Group>);
    field("m_Animator", &T::m_Animator, Optional);
  }

 private:
  void OnReloadStarted();
  void OnReloadingStopped(bool aborted, bool aimed);
  void SetProgress(float progress);

  float m_FromAngle = 0, m_ToAngle = 0;  // of the needle
  Ref<UiRect> m_Rotateable;
  Ref<Image> m_FilledImage;
  Ref<engine::CanvasGroup> m_Group;
  Ref<Animator> m_Animator;  // shows the end

  Ref<IWeaponController> m_weaponToObserve;
  float m_progress = 0, m_seconds = 0;  // 0: none under way
};

}  // namespace game
