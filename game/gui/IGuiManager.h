#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "game/foundation/Game.h"
#include "game/foundation/TheGame.h"

namespace game {

class GuiControllerBase;

// How a view is shown. Dialogs stand in canvases of their own, with a backdrop that takes the touches beside them.
enum class DisplayMode {
  Persistent,         // stays above screens that come later
  Screen,             // closes the screens that are open
  DialogAddFront,     // hides the dialogs below
  DialogCloseOthers,  // closes the other dialogs
  DialogHideScreen,   // hides dialogs and screens
  Dialog              // leaves all other views as they are
};
constexpr bool IsDialog(DisplayMode mode) { return mode >= DisplayMode::DialogAddFront; }

// The views on the screen, as a stack. A view comes with Show and leaves with Close, or by its own Close().
// T may also be an interface that the view implements, except in Show.
struct IGuiManager {
  virtual ~IGuiManager() = default;

  // Null if the view has no template: then nothing has changed.
  template <class T> Ref<T> Show(DisplayMode mode = DisplayMode::DialogAddFront) {
    return dynamic_cast<T*>(Show(NameOf<T>(), mode).Get());
  }
  // For callers that don't know the view's class, only its name.
  virtual Ref<GuiControllerBase> Show(std::string_view type, DisplayMode = DisplayMode::DialogAddFront) = 0;
  template <class T> Ref<T> TryGetOrCreate(DisplayMode mode = DisplayMode::DialogAddFront) {
    Ref<T> open = TryGet<T>();
    return open ? open : Show<T>(mode);
  }

  template <class T> Ref<T> TryGet() const;                                        // the lowest open T
  template <class T> void TryGet(Delegate<Ref<T>> found, bool waitForController);  // calls `found` now, or once T opens
  template <class T> std::vector<Ref<T>> GetAll() const;                           // from bottom to top

  virtual void BringToFront(GuiControllerBase&) = 0;                // puts an open view on top, as if just shown
  virtual void Close(GuiControllerBase&, bool animate = true) = 0;  // shows again what this view had hidden
  using Which = std::function<bool(GuiControllerBase&)>;
  virtual void CloseAll(const Which& which = {}, bool animate = true) = 0;
  template <class T> void Close() {
    CloseAll([](auto& view) { return dynamic_cast<T*>(&view) != nullptr; });
  }
  virtual void CloseAllDialogs() = 0;
  // `types` are names of classes, like NameOf<LobbyScreen>().
  virtual void CloseAllExcept(const std::vector<std::string_view>& types) = 0;
  virtual void ImmediatelyCloseAllExcept(const std::vector<std::string_view>& types) = 0;

  virtual Ref<GuiControllerBase> GetStackLast(DisplayMode) const = 0;           // the topmost view of that mode
  virtual std::vector<Ref<GuiControllerBase>> GetStack(DisplayMode) const = 0;  // all views of that mode, bottom to top
  virtual bool HasOpenWindows() const = 0;                                      // whether a dialog is open
  virtual bool ModalWindowOpened() const = 0;                                   // the same as HasOpenWindows()
  virtual int GetCurrentMaxSortingOrder() const = 0;
  virtual const std::vector<std::string>& OpenedGui() const = 0;  // class names of the last ten views, newest first
  std::string LastOpenedGui() const { return OpenedGui().empty() ? "" : OpenedGui().front(); }
  Event<Ref<GuiControllerBase>> TopChanged;           // the new topmost view; null: none is open
  Event<GuiControllerBase&, bool> OnGuiStackChanged;  // true: the view has opened; false: it has closed

  virtual void OnAndroidBackButtonPressed() = 0;
  virtual void DisableBackButtonProcessing(bool disable) = 0;
  // Does nothing if an earlier call had a higher priority.
  virtual void DisableBackButtonProcessing(bool disable, int priority) = 0;
  Event<> OnBackButton;  // the button was pressed, whichever view has handled it

  // Shows a line of text above all views for some seconds. Give the text itself, not its key.
  virtual void ShowAlert(std::string_view) = 0;
  virtual void ShowWarning(std::string_view, float delaySeconds = -1) = 0;
  virtual void ShowMessage(std::string_view) = 0;
  // Shows a turning wheel with `text` until each call with true was followed by one with false. A BusyToken makes both
  // calls.
  virtual void ShowConnection(bool connecting, std::string_view text = {}) = 0;

 protected:
  virtual std::vector<Ref<Tracked>> Views() const = 0;  // bottom to top
  // Calls `find` once a frame until it returns true.
  virtual void AskUntilFound(std::function<bool()> find) = 0;
};
inline IGuiManager& Gui() { return *TheGame::ioc().getClass<IGuiManager>(); }

template <class T> std::vector<Ref<T>> IGuiManager::GetAll() const {
  std::vector<Ref<T>> found;
  for (const Ref<Tracked>& view : Views()) {
    if (T* wanted = dynamic_cast<T*>(view.Get())) found.push_back(wanted);
  }
  return found;
}

template <class T> Ref<T> IGuiManager::TryGet() const {
  const std::vector<Ref<T>> found = GetAll<T>();
  return found.empty() ? nullptr : found.front();
}

template <class T> void IGuiManager::TryGet(Delegate<Ref<T>> found, bool waitForController) {
  auto find = [this, found] {
    const Ref<T> open = TryGet<T>();
    if (open) found(open);
    return static_cast<bool>(open);
  };
  if (waitForController) {
    AskUntilFound(find);
  } else {
    find();
  }
}

}  // namespace game
