#pragma once
#include <string>
#include <string_view>
#include <vector>
#include "game/gui/GuiController.h"

namespace engine {
struct Sprite;
}

namespace game {

enum class SimpleDialogType { None, Ok, YesNo, Timer };

// Keys, or texts that stand as they are. The arguments fill "{0}", "{1}".
struct OkTexts {
  std::string title, text, okText = "ok_button";
  std::vector<std::string> arguments = {};
  bool withSendLog = false;  // a button that mails the log
};
struct YesNoTexts {
  std::string title, text, yesText = "yes_button", noText = "no_button";
  std::vector<std::string> arguments = {};
};

// The dialog for whatever has no dialog of its own: guiManager.Show<SimpleDialog>(), one Init, then the callbacks.
// Each answer is raised once, then the dialog closes.
class SimpleDialog : public GuiController {
 public:
  enum class ButtonType { Ok, Yes, No, Optional };

  void InitOkDialog(const OkTexts&);
  void InitOkDialogWithTimer(const OkTexts&, float seconds, Action onFinish);  // "{0}": the time left
  void InitYesNoDialog(const YesNoTexts&);
  void InitDelayedYesNoDialog(const YesNoTexts&, ButtonType delayed, std::string_view delayedText);  // by 3 seconds
  void InitOptionalButton(std::string_view text, std::string_view spriteMapId, Action);  // after one of those

  Event<> OnOkCallback, OnYesCallback, OnNoCallback, OnOptionalCallback;
  Event<> OnCloseCallback;  // behind each of those, too
  Event<> OnTextCallback, OnShopEntered, OnDestroyCallback;

  SimpleDialog& SetNormalizedSize(float width, float height);  // 1: as the template has it
  SimpleDialog& SetResourcesView(Ref<Sprite>, int count);
  SimpleDialog& SetImageView(Ref<Sprite>);
  SimpleDialog& SetButtonsInteractable(bool);
  void DisableButton(ButtonType);
  void SetUnclosable(bool);        // no cross in the corner
  void SetType(SimpleDialogType);  // None: may be initialised again
  std::string Tag;                 // for whoever opened it

  void OnCreate() override;
  void OnDestroy() override;
  void Close() override;
  void Dispose() override;
};

}  // namespace game
