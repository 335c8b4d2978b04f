#include <algorithm>

#include "engine/ui/Widgets.h"
#include "game/devtools/CharacterSkinsSelection.h"
#include "game/gui/GuiController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"

namespace game {
namespace {

// Dresses the bots of the artists' mode.
class SettingsTestBotsDialog final : public GuiController {
 public:
  void OnStart() override;
  void Save();
  void Clear();

  static void Fields(auto&& field) {
    using T = SettingsTestBotsDialog;
    GuiController::Fields(field);
    field(Names<&T::m_dropdown, &T::m_skinsPrefab, &T::m_contentSkins, &T::Save, &T::Clear>);
  }

 private:
  void OnSelect(int value);  // shows value + 1 bots

  Ref<Dropdown> m_dropdown;
  Ref<SceneObject> m_skinsPrefab, m_contentSkins;
  std::vector<Ref<CharacterSkinsSelection>> m_rows;
  BotsSettingsData m_stored;
};

void SettingsTestBotsDialog::OnStart() {
  m_stored = BotsSettingsData::Load();
  m_dropdown->options = {"1", "2", "3", "4"};
  m_dropdown->SetQuietly(std::max(static_cast<int>(m_stored.data.size()) - 1, 0));
  m_dropdown->changed += {this, &SettingsTestBotsDialog::OnSelect};
  OnSelect(m_dropdown->Value());
}

// A new bot wears the same as the player.
void SettingsTestBotsDialog::OnSelect(int value) {
  const auto wanted = static_cast<std::size_t>(value) + 1;
  for (; m_rows.size() > wanted; m_rows.pop_back()) m_rows.back()->Object().Destroy();
  while (m_rows.size() < wanted) {
    const std::size_t number = m_rows.size();
    SceneObject& row = SceneObject::Copy(*m_skinsPrefab, {.parent = m_contentSkins});
    m_rows.push_back(row.Find<CharacterSkinsSelection>());
    m_rows.back()->Init(static_cast<int>(number) + 1,
                        number < m_stored.data.size() ? m_stored.data[number]
                                                      : BotSettingsData{.BodyPart = {Profile().SkinConfiguration()}});
  }
}

void SettingsTestBotsDialog::Save() {
  BotsSettingsData bots;
  for (const auto& row : m_rows) bots.data.push_back(row->Bot());
  bots.Save();
  Close();
}

void SettingsTestBotsDialog::Clear() {
  m_stored = {};
  m_stored.Save();
  for (; !m_rows.empty(); m_rows.pop_back()) m_rows.back()->Object().Destroy();
  m_dropdown->SetQuietly(0);
  m_dropdown->Refresh();
  OnSelect(0);
}

const Registered<SettingsTestBotsDialog> registered;

}  // namespace
}  // namespace game
