#include <algorithm>

#include "engine/ui/Widgets.h"
#include "game/data/MapInfoContainer.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/tools/Collections.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/gui/GuiController.h"
#include "game/session/IConnectionController.h"
#include "game/session/match/BattleMatchMaker.h"
#include "game/session/match/IMatchController.h"
#include "game/session/match/LocalMatch.h"

namespace game {
namespace {

using enum GameModeType;

constexpr std::string_view SavedModeKey = "LobbyUISavedGameMode", SavedMapKey = "LobbyUISavedGameMap";

std::vector<ModeData> AllModes() {
  std::vector<ModeData> modes = ModeData::All();
  modes.push_back({.type = Random, .title = "game_mode_random"});
  return modes;
}

// Starts a battle of the chosen mode, on the chosen map.
class StartBattleDialog final : public GuiController {
 public:
  void OnStart() override;
  void Join();
  void OpenTestBots() { GuiManager().Show("SettingsTestBotsDialog"); }

  static void Fields(auto&& field) {
    using T = StartBattleDialog;
    GuiController::Fields(field);
    field(Names<&T::m_mapsInfo, &T::m_dropdownMode, &T::m_dropdownMap, &T::m_settingsTestBotsButton, &T::m_togglesBot,
                &T::Join, &T::OpenTestBots>);
  }

 private:
  GameModeType ChosenMode() const { return m_modes.at(static_cast<std::size_t>(m_dropdownMode->Value())).type; }
  void ModeChanged(int);
  void JoinAlone(GameModeType, const std::string& scene);

  Ref<MapInfoContainer> m_mapsInfo;
  Ref<Dropdown> m_dropdownMode, m_dropdownMap;
  Ref<SceneObject> m_settingsTestBotsButton;
  Ref<Toggle> m_togglesBot;
  const std::vector<ModeData> m_modes = AllModes();
  std::vector<std::string> m_scenes;  // of the maps to choose from
};

void StartBattleDialog::OnStart() {
  for (const ModeData& mode : m_modes) m_dropdownMode->options.push_back(Locale::TryGet(mode.title));
  const auto saved = static_cast<GameModeType>(PlayerPrefsWrapper::GetInt(SavedModeKey, static_cast<int>(Random)));
  m_dropdownMode->SetQuietly(FirstIndexOf(
      m_modes, [&](const ModeData& mode) { return mode.type == saved; }, 0));
  m_dropdownMode->Refresh();
  m_dropdownMode->changed += {this, &StartBattleDialog::ModeChanged};
  ModeChanged(0);
  const auto map = std::ranges::find(m_scenes, PlayerPrefsWrapper::GetString(SavedMapKey, m_mapsInfo->defaultMapName));
  if (map != m_scenes.end()) m_dropdownMap->Set(static_cast<int>(map - m_scenes.begin()));
}

void StartBattleDialog::ModeChanged(int) {
  const GameModeType mode = ChosenMode();
  m_settingsTestBotsButton->SetActive(mode == Art);
  m_togglesBot->Object().SetActive(mode >= Deathmatch);
  m_dropdownMap->Object().SetActive(mode != Random);
  m_scenes.clear();
  m_dropdownMap->options.clear();
  const bool fitsAll = mode == Random || IsLocal(mode);
  for (const MapInfoContainer::MapInfo& map : m_mapsInfo->maps) {
    if (!fitsAll && std::ranges::count(map.avaliableModes, mode) == 0) continue;  // the server would refuse it
    m_scenes.push_back(map.projectScene);
    m_dropdownMap->options.push_back(Locale::TryGet(map.nameMap));
  }
  m_dropdownMap->SetQuietly(0);
  m_dropdownMap->Refresh();
}

void StartBattleDialog::Join() {
  const GameModeType mode = ChosenMode();
  const std::string scene = m_scenes.at(static_cast<std::size_t>(m_dropdownMap->Value()));
  PlayerPrefsWrapper::SetInt(SavedModeKey, static_cast<int>(mode));
  PlayerPrefsWrapper::SetString(SavedMapKey, scene);
  if (IsLocal(mode)) return JoinAlone(mode, scene);
  BattleMatchMaker& matches = Matches();
  if (mode == Random) matches.TryStart();
  if (mode != Random) matches.TryStartCustom(scene, EnumName(mode), mode == Test || m_togglesBot->IsOn());
  Close();
}

void StartBattleDialog::JoinAlone(GameModeType mode, const std::string& scene) {
  const MatchStartData match = LocalMatch(mode, scene);
  const auto connection = FindController<IConnectionController>();
  GuiManager().CloseAll();
  connection->StartJoinMatch(match);
}

const Registered<StartBattleDialog> registered;

}  // namespace
}  // namespace game
