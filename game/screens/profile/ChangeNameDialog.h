#pragma once
#include <string>

#include "game/gui/GuiController.h"

namespace engine {
class InputField;
struct Button;
}  // namespace engine

namespace game {

// Asks for a new name.
class ChangeNameDialog final : public GuiController {
 public:
  using GuiController::SetEnvironment;
  void SetEnvironment(std::string currentName, Delegate<const std::string&> onNameChanged);
  void Save();

  void OnCreate() override;

  static void Fields(auto&& field) {
    GuiController::Fields(field);
    field(Names<&ChangeNameDialog::m_nameInputField, &ChangeNameDialog::m_saveButton>);
  }

 private:
  Ref<InputField> m_nameInputField;
  Ref<Button> m_saveButton;
  Delegate<const std::string&> m_changed;  // called once, with the new name
};

}  // namespace game
