#pragma once
#include "game/gui/IGuiManager.h"
#include "game/gui/UICanvasGroupBase.h"

namespace game {

// What the manager knows of a view.
class GuiControllerBase : public UICanvasGroupBase {
 public:
  game::DisplayMode DisplayMode() const;
  bool IsHidden() const;
  bool InOwnCanvas() const;  // shown as a dialog
  void Hide(bool hidden);    // still open, out of sight

  // Called by the manager, in this order: Setup, AnimateOpen ... AnimateClose, Dispose. Overrides call the base.
  virtual void Setup(game::DisplayMode);
  virtual void AnimateOpen(Action done);
  virtual void AnimateClose(Action done);
  virtual void Dispose();  // left the stack: destroyed now, or kept to be shown again
  virtual void OnHide(bool /*hidden*/) {}
  virtual bool OnAndroidBackButton();  // true: taken
  virtual void Close() = 0;
};

// Base of all screens and dialogs. A template of its own: see GuiMap.h.
class GuiController : public GuiControllerBase {
 public:
  void Close() override;  // with its animation
  virtual void CloseImmediate();
  Event<> OnClose;   // asked to close
  Event<> OnClosed;  // out of sight

  int SortingOrder = 0;  // above the static canvas
  bool IsModal = false;  // a touch beside it doesn't close it
  void ResetSortingOrder();
  void DisableAnimation();

  void Setup(game::DisplayMode) override;
  void AnimateOpen(Action done) override;
  void AnimateClose(Action done) override;
  void Dispose() override;
  bool OnAndroidBackButton() override;  // a dialog closes
  void OnStart() override;

 protected:
  virtual void OnOpened() {}  // its opening animation has ended
  IGuiManager& GuiManager() const;
};

template <class T> Ref<T> IGuiManager::As(Ref<GuiControllerBase> view) { return dynamic_cast<T*>(view.Get()); }

}  // namespace game
