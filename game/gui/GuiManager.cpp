#include <algorithm>
#include <memory>
#include <ranges>

#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiRect.h"
#include "game/audio/AudioHelper.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/gui/Canvases.h"
#include "game/gui/GuiController.h"
#include "game/gui/GuiFactory.h"
#include "game/gui/Modal.h"
#include "game/gui/dialogs/ScreenMessage.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/gui/widgets/Pool.h"
#include "game/gui/widgets/tooltips/HelpTooltip.h"

namespace game {
namespace {

constexpr std::size_t HistoryLength = 10;

void FillParent(SceneObject& object, SceneObject& parent) {
  object.SetParent(parent, Keep::LocalPose);
  GameObjectExtensions::ResetPose(object);
  if (UiRect* rect = RectOf(object)) {
    rect->SetOffsetMin(Vec2(0));
    rect->SetOffsetMax(Vec2(0));
  }
}

// A view that closes ignores touches: a second finger could still press something in it.
void SetInteractable(const GuiControllerBase& view, bool on) {
  if (const Ref<CanvasGroup> group = view.Group()) group->interactable = group->dimsWidgets = on;
}

// Closes the bubble that explains a button. False: there was none.
bool CloseBubble() {
  const Ref<HelpTooltip> bubble = Scenes::Find<HelpTooltip>();
  if (bubble) bubble->OnOutsideClick.Raise();
  return bool(bubble);
}

Routine Ask(std::function<bool()> find) { co_await until(std::move(find)); }

// Hides a closed view, and ends or keeps it. OnClosed comes last: its listeners may already look for the next view.
void PutAway(GuiControllerBase& view, bool mayBeKept = true) {
  view.Dispose();
  SetInteractable(view, true);
  const bool isKept = mayBeKept && view.DontDestroyWhenClose();
  if (isKept) PoolableUtils::NotifyUnspawn(view.Object());
  view.Object().SetActive(false);
  if (!isKept) view.Object().Destroy();
  if (auto* controller = dynamic_cast<GuiController*>(&view)) controller->OnClosed.Raise();
}

}  // namespace

// Reports the back button: Escape, or that of a phone.
class BackButtonListener : public Component {
 public:
  bool DisableProcessing = false;
  Event<> OnBackButton;
  void OnFrame() override {
    if (!DisableProcessing && Input::Current().WentDown(KeyCode::Escape)) OnBackButton.Raise();
  }
};

// Keeps all views under the static canvas, and ends them when the game's services are reset.
class GuiManager final : public Tracked, public IGuiManager {
 public:
  explicit GuiManager(SceneObject& root) : m_root(root) {
    m_backButtonListener = root.FindInChildren<BackButtonListener>();
    if (!m_backButtonListener) {
      m_backButtonListener = SceneObject::Create("BackButtonListener", root).Add<BackButtonListener>();
    }
    m_backButtonListener->OnBackButton += {this, &GuiManager::OnListener};
    Engine::Current().At(Phase::Animate) += {this, &GuiManager::FinishClosings};
  }

  // Ends all views, since nobody else could close them. They are closed in the next frame: by then all services are
  // gone or new, and listeners find no old ones.
  ~GuiManager() override {
    if (m_backButtonListener) m_backButtonListener->StopRoutines();
    DestroyModal();
    m_factory.DestroyKept();
    for (const Closing& closing : m_closings) m_guiStack.push_back({closing.view, {}});
    for (const DisplayVO& entry : m_guiStack) {
      Engine::Post([view = entry.Controller] {
        if (view) PutAway(*view, false);
      });
    }
  }

  using IGuiManager::Close;
  using IGuiManager::Show;

  Ref<GuiControllerBase> Show(std::string_view type, DisplayMode mode) override {
    CinderLog::Log("Show GUI: {0} with mode {1}", type, EnumName(mode));
    // A kept view that is still closing finishes at once, so that it can open anew.
    FinishClosingsOf([type](GuiControllerBase& view) { return view.DontDestroyWhenClose() && NameOf(view) == type; });
    const Ref<GuiControllerBase> view = m_factory.CreateGuiObject(type, *m_root);
    if (!view) return nullptr;
    MakeRoomFor(mode, *view);
    if (auto* controller = dynamic_cast<GuiController*>(view.Get())) controller->SetEnvironment(*this);
    view->AnimateOpen({});
    Enter(*view, mode);
    // Dialogs that open in the same frame make only one sound.
    if (IsDialog(mode) && std::exchange(m_lastHeard, Clock::Frame()) != Clock::Frame())
      AudioHelper::playGUISounds(AudioHelper::OpenWindowSound);
    if (mode == DisplayMode::DialogCloseOthers) {
      if (auto* controller = dynamic_cast<GuiController*>(view.Get())) controller->ResetSortingOrder();
      UpdateModal();
    }
    m_openedGui.emplace(m_openedGui.begin(), type);
    if (m_openedGui.size() > HistoryLength) m_openedGui.pop_back();
    OnGuiStackChanged.Raise(*view, true);
    return view;
  }

  void BringToFront(GuiControllerBase& view) override {
    const auto entry = std::ranges::find(m_guiStack, Ref(view), &DisplayVO::Controller);
    if (entry == m_guiStack.end()) return;
    const game::DisplayMode mode = entry->DisplayMode;
    m_guiStack.erase(entry);
    Enter(view, mode);
  }

  void Close(GuiControllerBase& view, bool animate = true) override {
    CinderLog::Log("Close GUI: {0}", NameOf(view));
    const auto entry = std::ranges::find(m_guiStack, Ref(view), &DisplayVO::Controller);
    if (entry == m_guiStack.end()) {
      return CinderLog::LogWarning("Cannot close screen {0}. It's not in the GUI stack", NameOf(view));
    }
    const auto isOver = std::make_shared<bool>(false);
    const Closing closing{.view = view, .wasDialog = IsDialog(entry->DisplayMode), .isOver = isOver};
    m_guiStack.erase(entry);
    // A kept view that is shown while it is open stands in the stack twice. It stays on the screen until both entries
    // are gone.
    if (!animate || IsOpen(view)) return FinishClosing(closing);
    m_closings.push_back(closing);
    SetInteractable(view, false);
    view.AnimateClose([isOver] { *isOver = true; });
    FinishClosings();
  }

  void CloseAll(const Which& which, bool animate) override {
    for (const Ref<GuiControllerBase>& view : All()) {
      if (view && IsOpen(*view) && (!which || which(*view))) Close(*view, animate);
    }
    // Views that are already closing end at once, too: otherwise their OnClosed could open other views later.
    if (!animate) FinishClosingsOf(which);
  }

  void CloseAllDialogs() override { CloseAll(&GuiControllerBase::InOwnCanvas, true); }

  void CloseAllExcept(const std::vector<std::string_view>& types) override {
    CloseAll([&](GuiControllerBase& view) { return std::ranges::find(types, NameOf(view)) == types.end(); }, true);
  }

  void ImmediatelyCloseAllExcept(const std::vector<std::string_view>& types) override {
    for (const Ref<GuiController>& view : GetAll<GuiController>()) view->DisableAnimation();
    CloseAllExcept(types);
  }

  Ref<GuiControllerBase> GetStackLast(DisplayMode mode) const override {
    const Controllers shown = GetStack(mode);
    return shown.empty() ? nullptr : shown.back();
  }

  std::vector<Ref<GuiControllerBase>> GetStack(DisplayMode mode) const override {
    return Select([mode](const DisplayVO& entry) { return entry.DisplayMode == mode; });
  }

  bool HasOpenWindows() const override {
    return std::ranges::any_of(All(), [](const Ref<GuiControllerBase>& view) { return view->InOwnCanvas(); });
  }

  bool ModalWindowOpened() const override { return !Dialogs().empty(); }

  int GetCurrentMaxSortingOrder() const override {
    int highest = 0;
    for (const Ref<GuiController>& view : GetAll<GuiController>()) highest = std::max(highest, view->SortingOrder);
    return highest;
  }

  const std::vector<std::string>& OpenedGui() const override { return m_openedGui; }

  // Does nothing while the view in front waits for the server's answer: otherwise the player could pay twice.
  void OnAndroidBackButtonPressed() override {
    const Ref<ScreenMessage> messages = TryGet<ScreenMessage>();
    for (const Ref<GuiControllerBase>& view : All() | std::views::reverse) {
      if (view && messages && messages->KeepsWaiting(*view)) return;
      if (view && view->OnAndroidBackButton()) return;
    }
    OfferToQuit();
  }

  void DisableBackButtonProcessing(bool disable) override { m_backButtonListener->DisableProcessing = disable; }
  void DisableBackButtonProcessing(bool disable, int priority) override {
    if (priority < m_priorityOfDisableBackButtonProcessing) return;
    m_priorityOfDisableBackButtonProcessing = priority;
    DisableBackButtonProcessing(disable);
  }

  void ShowAlert(std::string_view text) override { Messages().ShowAlert(text); }
  void ShowWarning(std::string_view text, float delaySeconds) override { Messages().ShowWarning(text, delaySeconds); }
  void ShowMessage(std::string_view text) override { Messages().ShowMessage(text); }

  void ShowConnection(bool connecting, std::string_view text) override {
    // Without a ScreenMessage nothing is shown, so there is nothing to hide.
    if (connecting || TryGet<ScreenMessage>()) Messages().ShowConnection(connecting, text);
  }

 private:
  struct DisplayVO {
    Ref<GuiControllerBase> Controller;
    game::DisplayMode DisplayMode;
    Ref<GuiControllerBase> below = {};  // the topmost view when this one came, but no question or Persistent view
  };
  struct Closing {
    Ref<GuiControllerBase> view;
    bool wasDialog = false;
    std::weak_ptr<bool> isOver;  // true: the closing animation has ended; expired: it was broken off
  };
  using Controllers = std::vector<Ref<GuiControllerBase>>;

  std::vector<Ref<Tracked>> Views() const override {
    const Controllers all = All();
    return {all.begin(), all.end()};
  }

  void AskUntilFound(std::function<bool()> find) override { m_backButtonListener->StartRoutine(Ask(std::move(find))); }

  // The open views that `which` chooses, from bottom to top.
  template <class Which> Controllers Select(Which which) const {
    Controllers found;
    for (const DisplayVO& entry : m_guiStack) {
      if (entry.Controller && which(entry)) found.push_back(entry.Controller);
    }
    return found;
  }

  Controllers All() const {
    return Select([](const DisplayVO&) { return true; });
  }

  Controllers Dialogs() const {
    return Select([](const DisplayVO& entry) { return IsDialog(entry.DisplayMode); });
  }

  Ref<GuiControllerBase> Top() const {
    const Controllers all = All();
    return all.empty() ? nullptr : all.back();
  }

  bool IsOpen(const GuiControllerBase& view) const {
    return std::ranges::any_of(m_guiStack, [&](const DisplayVO& entry) { return entry.Controller.Get() == &view; });
  }

  void MakeRoomFor(DisplayMode mode, const GuiControllerBase& view) {
    for (const Ref<GuiControllerBase>& screen : GetStack(DisplayMode::Screen)) {
      if (mode == DisplayMode::DialogHideScreen) screen->Hide(true);
      if (mode == DisplayMode::Screen && screen.Get() != &view) Close(*screen);
    }
  }

  void Enter(GuiControllerBase& view, DisplayMode mode) {
    FillParent(view.Object(), *m_root);
    view.Setup(mode);
    if (IsDialog(mode) && mode != DisplayMode::Dialog) {
      for (const Ref<GuiControllerBase>& dialog : Dialogs()) dialog->Hide(true);
    }
    if (view.IsHidden()) view.Hide(false);  // a kept view may have been hidden when it closed

    const auto isOnTop = [](const DisplayVO& entry) {
      return entry.Controller && entry.DisplayMode == DisplayMode::Persistent;
    };
    const auto overlay = std::ranges::find_if(m_guiStack, isOnTop);
    if (mode == DisplayMode::Screen && overlay != m_guiStack.end()) {
      view.Object().SetSiblingIndex(overlay->Controller->Object().SiblingIndex());
      m_guiStack.insert(overlay, {view, mode});
      return;
    }
    const Controllers askers = Select([](const DisplayVO& entry) {
      return entry.DisplayMode != DisplayMode::Persistent && !entry.Controller->IsQuestion();
    });
    m_guiStack.push_back({view, mode, askers.empty() ? nullptr : askers.back()});
    TopChanged.Raise(view);
    if (!IsDialog(mode)) return;

    engine::Select(nullptr);  // closes an open drop-down list, which would cover the dialog
    CloseBubble();
    CreateModal();
    UpdateModal();
    if (mode != DisplayMode::DialogCloseOthers) return;
    for (const Ref<GuiControllerBase>& dialog : Dialogs()) {
      if (dialog.Get() != &view) Close(*dialog);
    }
  }

  void FinishClosings() {
    const auto isOver = [](const Closing& closing) {
      const std::shared_ptr<bool> animation = closing.isOver.lock();
      return !animation || *animation;
    };
    for (;;) {
      const auto over = std::ranges::find_if(m_closings, isOver);
      if (over == m_closings.end()) return;
      const Closing closing = *over;
      m_closings.erase(over);
      FinishClosing(closing);
    }
  }

  void FinishClosing(const Closing& closing) {
    if (closing.view && !IsOpen(*closing.view)) {
      PutAway(*closing.view);
      CloseQuestionsOf(closing.view);
    }
    if (closing.wasDialog) ShowAgain(Dialogs());
    TopChanged.Raise(Top());
    if (closing.wasDialog) {
      if (ModalWindowOpened()) {
        UpdateModal();
      } else {
        DestroyModal();
        ShowAgain(GetStack(DisplayMode::Screen));
      }
    }
    if (closing.view) OnGuiStackChanged.Raise(*closing.view, false);
  }

  // Ends the closing animations of all views that `which` chooses.
  void FinishClosingsOf(const Which& which) {
    for (Closing& closing : m_closings) {
      if (closing.view && (!which || which(*closing.view))) closing.isOver.reset();
    }
    FinishClosings();
  }

  void CloseQuestionsOf(const Ref<GuiControllerBase>& view) {
    const auto isAsked = [&](const DisplayVO& entry) { return entry.below == view && entry.Controller->IsQuestion(); };
    for (const Ref<GuiControllerBase>& question : Select(isAsked)) {
      if (question) Close(*question, false);
    }
  }

  // Shows the topmost of these views, if it is hidden.
  void ShowAgain(const Controllers& views) {
    if (views.empty() || !views.back()->IsHidden()) return;
    views.back()->Hide(false);
    views.back()->AnimateOpen({});
  }

  ScreenMessage& Messages() { return *TryGetOrCreate<ScreenMessage>(DisplayMode::Persistent); }

  void CreateModal() {
    if (!m_modal) m_modal = m_factory.CreateModalObject(*m_root);
    if (m_modal) FillParent(*m_modal, *m_root);
  }

  // Puts the backdrop right under the dialog in front.
  void UpdateModal() {
    if (!m_modal) return;
    const Controllers dialogs = Dialogs();
    if (dialogs.empty()) return;
    const auto siblingIndex = [](const Ref<GuiControllerBase>& view) { return view->Object().SiblingIndex(); };
    const Ref<GuiControllerBase> covered = *std::ranges::max_element(dialogs, {}, siblingIndex);
    m_modal->SetSiblingIndex(static_cast<int>(m_root->Children().size()) - 1);
    m_modal->SetSiblingIndex(covered->Object().SiblingIndex());
    if (const Ref<Modal> modal = m_modal->Find<Modal>()) modal->Init(*this, covered);

    const Ref<Canvas> front = dialogs.back()->OwnCanvas();
    if (!front) return;
    Canvas& canvas = GameObjectExtensions::EnsureComponent<Canvas>(*m_modal);
    canvas.overrideSorting = true;
    canvas.sortingOrder = front->sortingOrder - 1;
  }

  void DestroyModal() {
    if (!m_modal) return;
    m_modal->SetActive(false);
    m_modal->Destroy();
    m_modal = nullptr;
  }

  void OnListener() {
    if (CloseBubble()) return;
    OnAndroidBackButtonPressed();
    OnBackButton.Raise();
  }

  // The question closes as soon as anything else opens or another scene is loaded: a battle may begin meanwhile.
  void OfferToQuit() {
    const Ref<SimpleDialog> question = IGuiManager::Show<SimpleDialog>();
    if (!question) return;
    question->InitOkDialog({.title = "error_title", .text = "exit_dialog_description", .okText = "yes_button"});
    question->OnOkCallback += [] {
      PlayerPrefsWrapper::Save();
      Engine::Current().Quit();
    };
    Scenes::Loaded() += {question.Get(), [question](const Scene&, LoadMode) { question->Close(); }};
    OnGuiStackChanged += {question.Get(), [question](GuiControllerBase&, bool hasOpened) {
                            if (hasOpened) question->Close();
                          }};
  }

  Ref<SceneObject> m_root;
  GuiFactory m_factory;
  std::vector<DisplayVO> m_guiStack;  // bottom to top
  std::vector<Closing> m_closings;    // no longer in the stack, but still on the screen
  Ref<SceneObject> m_modal;
  Ref<BackButtonListener> m_backButtonListener;
  int m_priorityOfDisableBackButtonProcessing = 0;
  std::vector<std::string> m_openedGui;
  std::uint64_t m_lastHeard = 0;  // the frame in which a dialog last made its sound
};

// Makes no manager before the static canvas exists. The next request tries again.
void GuiManagerInit(IIoC& ioc) {
  ioc.Register<IGuiManager>([]() -> std::unique_ptr<Tracked> {
    const Ref<StaticCanvas> canvas = StaticCanvas::Instance();
    return canvas ? std::make_unique<GuiManager>(canvas->Object()) : nullptr;
  });
}

}  // namespace game
