#pragma once
#include <memory>

#include "game/gui/GuiFactory.h"
#include "game/gui/IGuiManager.h"

namespace game {

class ScreenMessage;

// Tells of the back key: Escape, or the one of the phone.
class BackButtonListener : public Component {
 public:
  bool DisableProcessing = false;
  Event<> OnBackButton;
  void OnFrame() override;
};

// Keeps all views under the static canvas. When its services are reset it takes them along.
class GuiManager final : public Tracked, public IGuiManager {
 public:
  explicit GuiManager(SceneObject& root);
  ~GuiManager() override;

  using IGuiManager::Close;
  using IGuiManager::Show;
  Ref<GuiControllerBase> Show(std::string_view type, DisplayMode) override;
  void Close(GuiControllerBase&, bool animate = true) override;
  void CloseAll(const Which& which, bool animate) override;
  void CloseAllDialogs() override;
  void CloseAllExcept(const std::vector<std::string_view>& types) override;
  void ImmediatelyCloseAllExcept(const std::vector<std::string_view>& types) override;

  Ref<GuiControllerBase> GetStackLast(DisplayMode) const override;
  std::vector<Ref<GuiControllerBase>> GetStack(DisplayMode) const override;
  bool HasOpenWindows() const override;
  bool ModalWindowOpened() const override;
  int GetCurrentMaxSortingOrder() const override;
  const std::vector<std::string>& OpenedGui() const override { return m_openedGui; }

  void OnAndroidBackButtonPressed() override;
  void DisableBackButtonProcessing(bool disable) override { m_backButtonListener->DisableProcessing = disable; }

  void ShowAlert(std::string_view) override;
  void ShowWarning(std::string_view, float delaySeconds) override;
  void ShowMessage(std::string_view) override;
  void ShowConnection(bool connecting, std::string_view text) override;

 private:
  struct DisplayVO {
    Ref<GuiControllerBase> Controller;
    game::DisplayMode DisplayMode;
    Ref<GuiControllerBase> below = {};  // in front when it came; questions don't count
  };
  struct Closing {
    Ref<GuiControllerBase> view;
    bool wasDialog = false;
    std::weak_ptr<bool> isOver;  // gone: whoever animated it has given up
  };
  using Controllers = std::vector<Ref<GuiControllerBase>>;

  std::vector<Ref<Tracked>> Views() const override;
  void AskUntilFound(std::function<bool()> find) override;

  template <class Which> Controllers Select(Which which) const;  // living ones, bottom to top
  Controllers All() const;
  Controllers Dialogs() const;
  Ref<GuiControllerBase> Top() const;
  bool IsOpen(const GuiControllerBase&) const;

  void MakeRoomFor(DisplayMode, const GuiControllerBase& view);
  void Enter(GuiControllerBase&, DisplayMode);
  void FinishClosings();
  void FinishClosing(const Closing&);
  void FinishClosingOf(std::string_view type);
  void CloseQuestionsOf(const Ref<GuiControllerBase>& view);
  void ShowAgain(const Controllers& hidden);

  ScreenMessage& Messages();
  void CreateModal();
  void UpdateModal();
  void DestroyModal();
  void OnListener();
  void OfferToQuit();

  Ref<SceneObject> m_root;
  GuiFactory m_factory;
  std::vector<DisplayVO> m_guiStack;  // bottom to top
  std::vector<Closing> m_closings;    // out of the stack, still on the screen
  Ref<SceneObject> m_modal;
  Ref<BackButtonListener> m_backButtonListener;
  std::vector<std::string> m_openedGui;
};

}  // namespace game
