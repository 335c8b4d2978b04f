#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/gui/GuiController.h"

namespace engine {
class CanvasGroup;
class Image;
class Text;
struct Sprite;
}  // namespace engine

namespace game {

class SimpleDialogControlsBlock;

enum class SimpleDialogType { None, Ok, YesNo, Timer };
enum class SimpleDialogButton { Ok, Yes, No, Optional };

// Keys of texts, or the texts themselves. The arguments fill "{0}", "{1}".
struct DialogTexts {
  std::string title, text, okText = "ok_button", yesText = "yes_button", noText = "no_button";
  std::vector<std::string> arguments = {};
  bool withSendLog = false;  // adds a button for mailing the log, which raises OnTextCallback
};

// The dialog for whatever has no dialog of its own. After guiManager.Show<SimpleDialog>() call one of the Init
// functions, and add listeners to the callbacks. Ok, Yes, No and the optional button each raise a callback, then
// close the dialog. If IGuiManager closes the dialog, for example with the view behind it, only OnClosed is raised.
class SimpleDialog : public GuiController {
 public:
  using ButtonType = SimpleDialogButton;

  void InitOkDialog(const DialogTexts&);
  void InitOkDialogWithTimer(const DialogTexts&, float seconds, Action onFinish);  // "{0}" in the text: the time left
  void InitYesNoDialog(const DialogTexts&);
  // Locks the `delayed` button for the first 3 seconds.
  void InitDelayedYesNoDialog(const DialogTexts&, ButtonType delayed, std::string_view delayedText);
  void InitOptionalButton(std::string_view text, std::string_view spriteMapId, Action);  // call another Init first

  Event<> OnOkCallback, OnYesCallback, OnNoCallback, OnOptionalCallback;
  Event<> OnCloseCallback;  // Close() was called; each answer calls it, too
  Event<> OnTextCallback, OnShopEntered, OnDestroyCallback;

  SimpleDialog& SetNormalizedSize(float width, float height);  // 1: the template's size
  SimpleDialog& SetResourcesView(Ref<engine::Sprite>, int count);
  SimpleDialog& SetImageView(Ref<engine::Sprite>);
  SimpleDialog& SetButtonsInteractable(bool);
  void DisableButton(ButtonType);
  void SetUnclosable(bool);        // true: no cross in the corner
  void SetType(SimpleDialogType);  // None: lets an Init function be called again
  std::string Tag;                 // for the use of whoever opened the dialog
  bool IsOfSystem = false;         // true: it stays when the view below closes, like the dialog about a lost connection

  // The template's buttons call these.
  void OnOk();
  void OnYes();
  void OnNo();
  void OnOptional();
  void OnText();
  void OnEnterShop();

  bool IsQuestion() const override { return !IsOfSystem; }
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;
  void Close() override;
  void Dispose() override;

  static void Fields(auto&& field) {
    GuiController::Fields(field);
    using T = SimpleDialog;
    field(Names<&T::m_title, &T::m_commonBlock, &T::m_closeButton, &T::m_defaultSize, &T::m_mainFrame,
                &T::m_resourceFrame, &T::m_resourceImage, &T::m_resourceText, &T::m_iconFrame, &T::m_iconImage,
                &T::m_buttonsGroup, &T::m_untitledLook>);
    field(Names<&T::OnOk, &T::OnYes, &T::OnNo, &T::OnOptional, &T::OnText, &T::OnEnterShop>);
  }

 private:
  bool Begin(SimpleDialogType, std::string_view title);
  void Answer(Event<>& callback);
  void ShowTimeLeft();

  Ref<engine::Text> m_title, m_resourceText;
  Ref<engine::UiRect> m_mainFrame, m_resourceFrame, m_iconFrame;
  Ref<engine::Image> m_resourceImage, m_iconImage;
  Ref<engine::Sprite> m_untitledLook;  // the frame's picture without a band for the title
  Ref<SimpleDialogControlsBlock> m_commonBlock;
  Ref<SceneObject> m_closeButton;
  Ref<engine::CanvasGroup> m_buttonsGroup;
  Vec2 m_defaultSize{930, 710};

  SimpleDialogType m_type = SimpleDialogType::None;
  std::string m_timerText;
  double m_timeLeft = 0;  // seconds. A double: counting down from days, a float would lose single frames
  Action m_onFinish;
};

}  // namespace game
