#pragma once
#include "engine/ui/Canvas.h"
#include "game/gui/IGuiManager.h"
#include "game/gui/UICanvasGroupBase.h"
#include "game/gui/widgets/effects/GentleAnimation.h"

namespace game {

// What the manager knows of a view.
class GuiControllerBase : public UICanvasGroupBase {
 public:
  game::DisplayMode DisplayMode() const { return m_displayMode; }
  bool IsHidden() const { return m_isHidden; }
  bool DontDestroyWhenClose() const { return m_dontDestroyWhenClose; }  // kept, and shown again
  virtual bool InOwnCanvas() const;                                     // shown as a dialog
  Ref<engine::Canvas> OwnCanvas() const { return m_canvas; }
  virtual void Hide(bool hidden);  // still open, out of sight

  // Called by the manager: AnimateOpen, Setup ... AnimateClose, Dispose. Overrides call the base.
  virtual void Setup(game::DisplayMode);
  virtual void AnimateOpen(Action done);
  // The view counts as closed once `done` was called, or has ended without a call, like with a stopped routine.
  virtual void AnimateClose(Action done);
  virtual void Dispose() {}  // out of sight: destroyed now, or kept to be shown again
  virtual void OnHide(bool /*hidden*/) {}
  virtual bool IsQuestion() const { return false; }    // of the view below it, with which it closes
  virtual bool OnAndroidBackButton() { return true; }  // true: taken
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

// Base of all screens and dialogs. Its template is the file of its name. Moved by the clips "open" and "close" of its own
// animator, or of any below with `_useAnimators`; else by the two clips of a GentleAnimation; else it fades.
class GuiController : public GuiControllerBase {
 public:
  void Close() override;  // with its animation
  virtual void CloseImmediate();
  Event<> OnClose;   // asked to close
  Event<> OnClosed;  // out of sight, whoever closed it; once for each showing

  int SortingOrder = 0;  // above the static canvas
  bool IsModal = false;  // a touch beside it doesn't close it
  void ResetSortingOrder();
  void DisableAnimation() { m_isAnimationDisabled = true; }

  virtual void SetEnvironment(IGuiManager&);  // by the manager, before all else
  void Setup(game::DisplayMode) override;
  void AnimateOpen(Action done) override;
  void AnimateClose(Action done) override;
  void Dispose() override;
  bool OnAndroidBackButton() override;  // a dialog closes

  static void Fields(auto&& field) {
    GuiControllerBase::Fields(field);
    field(Names<&GuiController::m_useAnimators, &GuiController::m_crossFadeSpeed, &GuiController::m_openSpeed,
                &GuiController::m_closeSpeed, &GuiController::m_forceNoAutoSorting>);
    field(Names<&GuiController::m_gentleAnimation>, Optional);
    field(Names<&GuiController::SortingOrder, &GuiController::IsModal, &GuiController::Close,
                &GuiController::CloseImmediate>);
  }

 protected:
  virtual void OnOpened() {}  // its opening animation has ended
  IGuiManager& GuiManager() const { return *m_guiManager; }
  void StopCurrentAnimationCoroutine();

 private:
  void Leave(bool animate);
  bool IsClosing() const;
  bool UsesAnimators() const;
  Ref<GentleAnimation> Gentle() const;  // none: it has no such clips
  static void PlayGently(GentleAnimation&, int clip, Action done);
  void Animate(std::string_view clip, float speed, Action done);
  Routine WaitForAnimationFinished(float seconds, Action done);
  float GetAnimationTime(std::string_view clip, float speed);  // and starts it

  bool m_useAnimators = false, m_forceNoAutoSorting = false;
  float m_crossFadeSpeed = 4, m_openSpeed = 1, m_closeSpeed = 1;
  Ref<GentleAnimation> m_gentleAnimation;

  Ref<IGuiManager> m_guiManager;
  bool m_isClosing = false, m_isAnimationDisabled = false;
  RoutineHandle m_animation;
};

}  // namespace game
