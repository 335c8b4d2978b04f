#pragma once
#include <optional>

#include "engine/ui/Widgets.h"
#include "game/bots/recording/PathRecording.h"
#include "game/gui/GuiController.h"
#include "game/player/IGamePlayerController.h"

namespace game {

class RespawnController;

// Records paths for bots: whoever makes a map walks along, and sets points (key Z) and branches (key X). The files go
// to the data folder, with the same relative paths as in the game's resources.
class PathPanel final : public GuiController {
 public:
  void Init(IGamePlayerController& player);
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = PathPanel;
    GuiController::Fields(field);
    field(Names<&T::allBranchesDropdown, &T::allRespawnPointDropdown, &T::pathLineRenderer, &T::AddPoint, &T::AddBranch,
                &T::Save, &T::OnBranchChosen, &T::OnSpawnChosen>);
  }

 private:
  struct Spawn {
    int index = 0;  // in the map's list of spawns
    Ref<RespawnController> place;
  };
  void CollectSpawns();
  void Begin();
  void AddPoint();
  void AddBranch();
  void Save();
  void OnBranchChosen(int option);
  void OnSpawnChosen(int option);
  void ShowBranches();
  void DrawLines();

  Ref<Dropdown> allBranchesDropdown, allRespawnPointDropdown;
  Ref<SceneObject> pathLineRenderer, m_lines;
  Ref<IGamePlayerController> m_player;
  std::vector<Spawn> m_spawns;
  std::optional<PathRecording> m_recording;
  std::vector<int> m_options;  // branches in the order of their labels
};

}  // namespace game
