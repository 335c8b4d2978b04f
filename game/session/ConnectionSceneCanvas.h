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

// The loading picture, shown while the game starts or a room is entered. It still covers the next scene for a moment,
// then fades out, and the scene's first screen opens.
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
  float m_fadeSpeed = 1;           // 1 / seconds that the fading takes
  float m_turnOffCanvasDelay = 1;  // seconds before the canvas begins to fade

  Ref<IConnectionController> m_connection;
  RoutineHandle m_fading;      // set once this canvas fades: from then on a new one may replace it
  float m_targetProgress = 0;  // the highest loading progress of this room so far
  float m_alpha = 1;
};

}  // namespace game
