#pragma once
#include <string>
#include <string_view>

#include "game/gui/dialogs/SimpleDialog.h"
#include "game/gui/widgets/Icons.h"

namespace engine {
struct Button;
}

namespace game {

// Text and buttons of a simple dialog. A template may lack any of the buttons.
class SimpleDialogControlsBlock : public Component {
 public:
  struct OkLook {
    std::string_view text;    // shown as it is
    std::string_view okText;  // a text, its key, or a price
    bool withSendLog = false;
  };
  void SetBaseData(const OkLook&);
  void SetBaseData(std::string_view text, std::string_view yesText, std::string_view noText);
  void SetMiddleText(std::string_view text);
  void SetOptionalButton(std::string_view text, std::string_view spriteMapId);
  void SetResData(const std::string& okButtonResource);
  void DisableButton(SimpleDialogButton, bool enable);
  Ref<engine::Button> GetButtonByType(SimpleDialogButton) const;
  // Locks the button for some seconds, and counts them down behind its text. The dialog has to start the routine.
  Routine SetNoButtonAsDelayed(SimpleDialogButton, float delaySeconds, std::string textKey);

  static void Fields(auto&& field) {
    using T = SimpleDialogControlsBlock;
    field(Names<&T::m_label>);
    field(Names<&T::m_okButton, &T::m_sendLogButton, &T::m_optionalButton, &T::m_optionalText, &T::m_okButtonIcon,
                &T::m_optionalButtonIcon, &T::m_yesButton, &T::m_noButton>,
          Optional);
    field(Names<&T::m_spritesMap>);
  }

 private:
  void ShowButtons(const std::vector<Ref<engine::Button>>& shown);  // hides all others

  Ref<engine::Text> m_label, m_optionalText;
  Ref<engine::Button> m_okButton, m_sendLogButton, m_optionalButton, m_yesButton, m_noButton;
  Ref<engine::Image> m_okButtonIcon, m_optionalButtonIcon;
  SpritesMap m_spritesMap;
};

}  // namespace game
