#include "game/devtools/SettingsScreen.h"

#include "engine/core/PlainText.h"
#include "engine/render/Window.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/data/settings/SettingsModel.h"
#include "game/devtools/DebugOptions.h"
#include "game/devtools/OptionView.h"
#include "game/devtools/Tuning.h"
#include "game/devtools/WeaponPresetSelector.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/widgets/controls/ToggleView.h"

namespace game {
namespace {

bool Mentions(const auto& entry, std::string_view word) {
  return ToLower(std::string(entry.category) + " " + std::string(entry.name)).find(word) != std::string::npos;
}

SceneObject& Copy(std::string_view path, const Ref<UiRect>& list) {
  return SceneObject::Copy(*Resources::Load<SceneObject>(path), {.parent = list->Object()});
}

}  // namespace

void SettingsScreen::OnStart() {
  Tuning& tuning = Tuning::Current();
  SettingsModel& model = SettingsModel::Instance();
  for (const SettingsData& set : model.DefaultConfigs()) m_sets->options.push_back(set.Id);
  model.SettingsChanged += {this, &SettingsScreen::ShowSet};
  ShowSet();
  m_sets->changed += {&tuning, &Tuning::Select};
  std::string_view last;
  const auto addTabs = [&](const auto& entries) {
    for (const auto& entry : entries)
      if (std::exchange(last, entry.category) != entry.category) AddTab(entry.category);
  };
  addTabs(DebugActions());
  addTabs(DebugOptions());
  m_search->changed += {this, &SettingsScreen::Find};
  m_tabs->Object().FindInChildren<ToggleView>()->ActivateToggle();
}

void SettingsScreen::ShowSet() {
  m_sets->SetQuietly(SettingsModel::Instance().SelectedConfigIndex());
  m_sets->Refresh();
}

void SettingsScreen::Dispose() {
  Tuning::Current().Save();
  GuiController::Dispose();
}

void SettingsScreen::AddTab(std::string_view category) {
  const Ref<ToggleView> tab = Copy("Gui/Parts/OptionTab", m_tabs).Find<ToggleView>();
  tab->SetText(category);
  tab->CurrentToggle().SetGroup(m_tabs->Object().Find<ToggleGroup>());
  tab->eActivateToggle += {this, [this, category] { Show(category); }};
}

void SettingsScreen::Show(std::string_view category) {
  m_category = category;
  m_search->text.clear();
  Clear();
  AddWeapons();
  ShowAll([category](const auto& entry) { return entry.category == category; });
}

void SettingsScreen::Clear() { GameObjectExtensions::ClearChilds(m_rows->Object()); }

void SettingsScreen::Find(std::string word) {
  if (word.empty()) return Show(m_category);
  Clear();
  ShowAll([wanted = ToLower(word)](const auto& entry) { return Mentions(entry, wanted); });
}

void SettingsScreen::AddWeapons() {
  const auto option = std::ranges::find(DebugOptions(), m_category, &DebugOption::category);
  if (option == DebugOptions().end() || option->source.weapons().empty()) return;
  SceneObject& list = Copy("Gui/Parts/WeaponChoice", m_rows);
  const Ref<SceneObject> original = list.FindChild("weapon");
  for (const Ref<IWeaponPreset>& weapon : option->source.weapons()) {
    const auto selector = SceneObject::Copy(*original, {.parent = list}).Find<WeaponPresetSelector>();
    selector->Object().SetActive(true);
    selector->Enable(weapon, [this](Ref<IWeaponPreset> chosen) {
      WeaponToTune() = chosen;
      Show(m_category);
    });
    if (weapon == WeaponToTune()) selector->Select();
  }
}

template <class Wanted> void SettingsScreen::ShowAll(Wanted wanted) {
  int count = 0;
  for (const DebugOption& option : DebugOptions()) {
    if (!wanted(option) || !option.source.find()) continue;
    OptionView::Create(option, m_rows->Object());
    ++count;
  }
  for (const DebugAction& action : DebugActions()) {
    if (!wanted(action)) continue;
    SceneObject& row = Copy("Gui/Parts/OptionAction", m_rows);
    row.FindChild("name")->Find<Text>()->text = action.name;
    row.Find<Button>()->clicked += {this, [&action] { action.act(); }};
    ++count;
  }
  m_nothing->SetActive(count == 0);
}

void SettingsScreen::OnCopyClick() { Window::Copy(CopyCategory(m_category)); }

void SettingsScreen::OnPasteClick() {
  SettingsModel& model = SettingsModel::Instance();
  SettingsData set = model.CurrentConfig();
  const std::string text = Window::Copied();
  if (text.empty() || !ReadJson(text, set)) {
    return CinderLog::LogError("Could not load settings from system buffer.\nBuffer: {0}", text);
  }
  model.OverwriteConfig(set);
}

void SettingsScreen::ResetPreset() { Tuning::Current().Reset(); }

static const Registered<SettingsScreen> registered;

}  // namespace game
