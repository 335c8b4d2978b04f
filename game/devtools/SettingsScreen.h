#pragma once
#include <string>

#include "engine/ui/Widgets.h"
#include "game/gui/GuiController.h"

namespace game {

// Lets developers tune the game while it goes on. Has a tab for each category, a row for each option, and a field that
// finds options by any word.
class SettingsScreen final : public GuiController {
 public:
  void OnCopyClick();   // copies the values of this category as JSON
  void OnPasteClick();  // takes values for the selected set from copied JSON
  void ResetPreset();

  void OnStart() override;
  void Dispose() override;  // saves what was changed
  static void Fields(auto&& field) {
    using T = SettingsScreen;
    GuiController::Fields(field);
    field(Names<&T::m_sets, &T::m_tabs, &T::m_rows, &T::m_search, &T::m_nothing, &T::OnCopyClick, &T::OnPasteClick,
                &T::ResetPreset>);
  }

 private:
  void AddTab(std::string_view category);
  void Show(std::string_view category);
  void Find(std::string word);
  void ShowSet();
  void Clear();
  void AddWeapons();
  template <class Wanted> void ShowAll(Wanted wanted);

  Ref<Dropdown> m_sets;
  Ref<UiRect> m_tabs, m_rows;
  Ref<InputField> m_search;
  Ref<SceneObject> m_nothing;
  std::string m_category;
};

}  // namespace game
