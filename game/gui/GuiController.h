#pragma once
#include "engine/ui/Canvas.h"
#include "game/gui/IGuiManager.h"
#include "game/gui/UICanvasGroupBase.h"
#include "game/gui/widgets/effects/GentleAnimation.h"

namespace game {

// The part of a view that GuiManager deals with.
class GuiControllerBase : public UICanvasGroupBase {
 public:
  game::DisplayMode DisplayMode() const { return m_displayMode; }
  bool IsHidden() const { return m_isHidden; }
  bool DontDestroyWhenClose() const { return m_dontDestroyWhenClose; }  // when closed, it is kept and later shown again
  virtual bool InOwnCanvas() const;                                     // whether it is shown as a dialog
  Ref<engine::Canvas> OwnCanvas() const { return m_canvas; }
  virtual void Hide(bool hidden);  // a hidden view is still open

  // To open a view, the manager calls AnimateOpen, then Setup; to close it, AnimateClose, then Dispose. Overrides of
  // these call the base.
  virtual void Setup(game::DisplayMode);
  virtual void AnimateOpen(Action done);
  // The view counts as closed once `done` is called. Destroying `done` does the same, as when a routine that holds it
  // is stopped.
  virtual void AnimateClose(Action done);
  virtual void Dispose() {}  // called once the view is out of sight, before it is destroyed or kept
  virtual void OnHide(bool /*hidden*/) {}
  virtual bool IsQuestion() const { return false; }    // true: it closes with the view below it
  virtual bool OnAndroidBackButton() { return true; }  // true: the view has handled it
  virtual void Close() = 0;

  static void Fields(auto&& field) {
    UICanvasGroupBase::Fields(field);
    field(Names<&GuiControllerBase::m_dontDestroyWhenClose>);
  }

 private:
  bool m_dontDestroyWhenClose = false, m_isHidden = false;
  game::DisplayMode m_displayMode = game::DisplayMode::Persistent;
  Ref<engine::Canvas> m_canvas;
};

// Base of all screens and dialogs, with a template named like the class. Opens and closes by the clips "open" and
// "close" if its own animator has them or `_useAnimators` is set, else by its GentleAnimation, else by fading.
class GuiController : public GuiControllerBase {
 public:
  void Close() override;  // with its closing animation
  virtual void CloseImmediate();
  Event<> OnClose;   // its Close() or CloseImmediate() was called
  Event<> OnClosed;  // the view is out of sight, whoever closed it; raised once for each showing

  int SortingOrder = 0;  // added to the order of the static canvas
  bool IsModal = false;  // true: a touch beside it doesn't close it
  void ResetSortingOrder();
  void DisableAnimation() { m_isAnimationDisabled = true; }

  virtual void SetEnvironment(IGuiManager&);  // the manager calls it before all else
  void Setup(game::DisplayMode) override;
  void AnimateOpen(Action done) override;
  void AnimateClose(Action done) override;
  void Dispose() override;
  bool OnAndroidBackButton() override;  // closes a dialog, but no screen

  static void Fields(auto&& field) {
    GuiControllerBase::Fields(field);
    field(Names<&GuiController::m_useAnimators, &GuiController::m_crossFadeSpeed, &GuiController::m_openSpeed,
                &GuiController::m_closeSpeed, &GuiController::m_forceNoAutoSorting>);
    field(Names<&GuiController::m_gentleAnimation>, Optional);
    field(Names<&GuiController::SortingOrder, &GuiController::IsModal, &GuiController::Close,
                &GuiController::CloseImmediate>);
  }

 protected:
  virtual void OnOpened() {}  // called when its opening animation has ended
  IGuiManager& GuiManager() const { return *m_guiManager; }
  void StopCurrentAnimationCoroutine();

 private:
  void Leave(bool animate);
  bool IsClosing() const;
  bool UsesAnimators() const;
  Ref<GentleAnimation> Gentle() const;  // null: the view has none
  static void PlayGently(GentleAnimation&, int clip, Action done);
  void Animate(std::string_view clip, float speed, Action done);
  Routine WaitForAnimationFinished(float seconds, Action done);
  float GetAnimationTime(std::string_view clip, float speed);  // also starts the clip

  bool m_useAnimators = false, m_forceNoAutoSorting = false;
  float m_crossFadeSpeed = 4, m_openSpeed = 1, m_closeSpeed = 1;
  Ref<GentleAnimation> m_gentleAnimation;

  Ref<IGuiManager> m_guiManager;
  bool m_isClosing = false, m_isAnimationDisabled = false;
  RoutineHandle m_animation;
};

}  // namespace game
