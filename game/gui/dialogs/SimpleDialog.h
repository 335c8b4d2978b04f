#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/gui/GuiController.h"

namespace engine {
class Image;
class Text;
struct Button;
struct Sprite;
}  // namespace engine

namespace game {

enum class SimpleDialogType { None, Ok, YesNo, Timer };

// Keys, or texts that stand as they are. The arguments fill "{0}", "{1}".
struct DialogTexts {
  std::string title, text, okText = "ok_button";
  std::vector<std::string> arguments = {};
};

// The dialog for whatever has no dialog of its own: guiManager.Show<SimpleDialog>(), one Init, then the callbacks.
// Each answer is raised once, then the dialog closes. Closed by somebody else it raises none of them, only OnClosed. It
// closes with the view that was in front when it came.
class SimpleDialog : public GuiController {
 public:
  void InitOkDialog(const DialogTexts&);
  void InitOkDialogWithTimer(const DialogTexts&, float seconds, Action onFinish);  // "{0}": the time left
  void InitYesNoDialog(const DialogTexts&);

  Event<> OnOkCallback, OnYesCallback;
  Event<> OnCloseCallback;  // behind each answer

  SimpleDialog& SetNormalizedSize(float width, float height);  // 1: as the template has it
  SimpleDialog& SetResourcesView(Ref<engine::Sprite>, int count);
  bool IsOfSystem = false;  // no view has asked it: a lost connection, for example

  // For the template's buttons.
  void OnOk() { Answer(OnOkCallback); }
  void OnYes() { Answer(OnYesCallback); }

  bool IsQuestion() const override { return !IsOfSystem; }
  void OnFrame() override;
  void Close() override;
  void Dispose() override;

  static void Fields(auto&& field) {
    GuiController::Fields(field);
    using T = SimpleDialog;
    field(Names<&T::m_title, &T::m_label, &T::m_okButton, &T::m_yesButton, &T::m_noButton, &T::m_mainFrame,
                &T::m_resourceFrame, &T::m_resourceImage, &T::m_resourceText, &T::OnOk, &T::OnYes>);
  }

 private:
  bool Begin(SimpleDialogType, const DialogTexts&);
  void Answer(Event<>& callback);
  void ShowTimeLeft();

  Ref<engine::Text> m_title, m_label, m_resourceText;
  Ref<engine::Button> m_okButton, m_yesButton, m_noButton;
  Ref<engine::UiRect> m_mainFrame, m_resourceFrame;
  Ref<engine::Image> m_resourceImage;

  SimpleDialogType m_type = SimpleDialogType::None;
  std::string m_timerText;
  float m_timeLeft = 0;
  Action m_onFinish;
};

}  // namespace game
