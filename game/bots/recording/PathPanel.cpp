#include "game/bots/recording/PathPanel.h"

#include <algorithm>
#include <map>

#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "engine/render/Effects.h"
#include "game/battle/RespawnController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/tools/Format.h"

namespace game {

void PathPanel::Init(IGamePlayerController& player) {
  m_player = player;
  CollectSpawns();
  Begin();
}

void PathPanel::CollectSpawns() {
  const auto& places = FindController<RespawnsCollection>()->All();
  std::map<Team, int> counts;
  for (int i = 0; i < static_cast<int>(places.size()); ++i) {
    const Ref<RespawnController>& place = places[static_cast<std::size_t>(i)];
    if (place->Team() == Team::none && (place->BotSpawnPoint() || place->TestModePlayerSpawn())) continue;
    const char* name = place->Team() == Team::red ? "Red" : place->Team() == Team::blue ? "Blue" : "None";
    allRespawnPointDropdown->options.push_back(name + std::to_string(++counts[place->Team()]));
    m_spawns.push_back({i, place});
  }
  allRespawnPointDropdown->Refresh();
}

void PathPanel::Begin() {
  if (m_spawns.empty()) return;
  const auto chosen = static_cast<std::size_t>(allRespawnPointDropdown->Value());
  m_recording.emplace(m_spawns[chosen].place->Object().Position());
  ShowBranches();
}

void PathPanel::OnFrame() {
  if (Input::Current().WentDown(KeyCode{'z'})) AddPoint();
  if (Input::Current().WentDown(KeyCode{'x'})) AddBranch();
}

void PathPanel::AddPoint() {
  if (!m_recording) return;
  m_recording->AddPoint(m_player->Object().Position());
  ShowBranches();
}

void PathPanel::AddBranch() {
  if (!m_recording) return;
  if (!m_recording->AddBranch()) return GuiManager().ShowAlert("Необходимо добавить точки перемещения");
  ShowBranches();
}

void PathPanel::Save() {
  if (!m_recording || m_recording->IsEmpty()) {
    return GuiManager().ShowAlert("Нельзя сохранить, так как отсутствует путь");
  }
  const int spawn = m_spawns[static_cast<std::size_t>(allRespawnPointDropdown->Value())].index;
  const auto file =
      Folders::Data() / "Resources/BotPath" / Scenes::Active().name / ("path_" + std::to_string(spawn) + ".json");
  if (!WriteFile(file, m_recording->ToJson())) {
    return GuiManager().ShowAlert("The path can't be written to " + file.string());
  }
  GuiManager().ShowAlert(
      Format("Copy this to content/resources/BotPath/{0}:\n{1}", Scenes::Active().name, file.string()));
}

void PathPanel::OnBranchChosen(int option) {
  m_recording->Select(m_options[static_cast<std::size_t>(option)]);
  if (const auto end = m_recording->End(m_recording->Current())) m_player->Object().SetPosition(*end);
}

void PathPanel::OnSpawnChosen(int option) {
  m_spawns[static_cast<std::size_t>(option)].place->SpawnPlayer(m_player->Object());
  Begin();
}

void PathPanel::ShowBranches() {
  m_options.resize(m_recording->Branches().size());
  for (std::size_t i = 0; i < m_options.size(); ++i) m_options[i] = static_cast<int>(i);
  std::ranges::sort(m_options, {}, [this](int branch) { return m_recording->Label(branch); });
  allBranchesDropdown->options.clear();
  for (const int branch : m_options) allBranchesDropdown->options.push_back(m_recording->Label(branch));
  const auto current = std::ranges::find(m_options, m_recording->Current());
  allBranchesDropdown->SetQuietly(static_cast<int>(current - m_options.begin()));
  allBranchesDropdown->Refresh();
  DrawLines();
}

void PathPanel::DrawLines() {
  if (m_lines) m_lines->Destroy();
  m_lines = SceneObject::Create("Lines");
  for (const Branch& branch : m_recording->Branches()) {
    const auto line = SceneObject::Copy(*pathLineRenderer, {.parent = m_lines}).Find<LineRenderer>();
    line->points.clear();
    if (branch.info.idParent >= 0) line->points.push_back(*m_recording->End(branch.info.idParent));
    for (const BranchPoint& point : branch.points) line->points.push_back(point.getPoint());
  }
}

static const Registered<PathPanel> registered;

}  // namespace game
