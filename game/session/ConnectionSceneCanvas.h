#pragma once
#include <functional>

#include "engine/assets/Curve.h"
#include "game/gui/UICanvasGroupBase.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

namespace game {

class LoadText;
struct IConnectionController;

// What is shown while a room is entered or the game starts. It stays over the next scene until that can be seen, then
// opens the scene's first screen.
class ConnectionSceneCanvas final : public UICanvasGroupBase {
 public:
  static Ref<ConnectionSceneCanvas> Current();
  Event<> OnHidingCanvas;  // it has faded out: time for the scene's first screen

  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = ConnectionSceneCanvas;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_defaultLayout, &T::m_logoLayout, &T::m_loadingScreen>);
    field(Names<&T::m_loadinBarFillImage, &T::m_loadingAnimator, &T::m_loadingText>);
    field(Names<&T::m_fadeCurve, &T::m_fadeSpeed, &T::m_turnOffCanvasDelay>);
  }

 private:
  void OnLoadingSceneUnloaded();
  Routine FadeOut();
  void ShowBattleScreen();

  Ref<engine::CanvasGroup> m_defaultLayout, m_logoLayout, m_loadingScreen;
  Ref<engine::Image> m_loadinBarFillImage;
  Ref<engine::Animator> m_loadingAnimator;
  Ref<LoadText> m_loadingText;
  Curve m_fadeCurve;
  float m_fadeSpeed = 1, m_turnOffCanvasDelay = 1;  // share that fades in a second; seconds before that

  Ref<IConnectionController> m_connection;
  RoutineHandle m_fading;      // while it fades, the next loading scene may bring another one
  float m_targetProgress = 0;  // the highest progress of this room so far
  float m_alpha = 1;
};

}  // namespace game
