#include "game/screens/profile/ChangeNameDialog.h"

#include "engine/core/PlainText.h"
#include "engine/ui/Widgets.h"
#include "game/meta/IGameModel.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/Request.h"

namespace game {

void ChangeNameDialog::OnCreate() {
  GuiController::OnCreate();
  m_nameInputField->characterLimit = Model().GameConfig().userNameMaxLength;
  m_saveButton->clicked += {this, &ChangeNameDialog::Save};
}

void ChangeNameDialog::SetEnvironment(std::string currentName, Delegate<const std::string&> onNameChanged) {
  m_nameInputField->text = std::move(currentName);
  m_changed = std::move(onNameChanged);
}

void ChangeNameDialog::Save() {
  const std::string name = m_nameInputField->text;
  if (IsBlank(name)) return;
  std::exchange(m_changed, nullptr)(name);
  ClientServerController::Request().Player_Update(ClientServerCommands::player_set_name, name);
  Close();
}

static const Registered<ChangeNameDialog> registered;

}  // namespace game
