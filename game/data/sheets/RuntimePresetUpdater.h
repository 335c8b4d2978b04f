#pragma once
#include <vector>

#include "game/data/players/PlayerContainer.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

struct CSVUtils {
  // The address of one table as CSV.
  static std::string URL(std::string_view sheet);
  // Loads all tables, one after the other.
  static Routine LoadSheetsProcess(Delegate<const LoadedSheetData&> sheetLoaded);
};

struct GeneralContainer : SerializableContainer {
  bool runtimePresetsUpate = true;  // presets may be refreshed from the designers' tables while the game runs
  static void Fields(auto&& field) { field(Names<&GeneralContainer::runtimePresetsUpate>); }
};

// Refreshes presets from the designers' tables while the game runs, if a developer wants it.
class RuntimePresetUpdater : public BaseGameObject {
 public:
  void OnCreate() override;

  static void Fields(auto&& field) {
    using T = RuntimePresetUpdater;
    field(Names<&T::m_generalSettings, &T::m_usePeriodicUpdate, &T::m_updateRate, &T::m_playerContainers>);
  }

 private:
  bool MayUpdate() const;
  Routine UpdatePeriodically();
  Routine Restore();
  void OnActiveSceneChanged(const Scene&);
  void OnSheetLoaded(const LoadedSheetData&);

  Ref<GeneralContainer> m_generalSettings;
  bool m_usePeriodicUpdate = true;  // false: it updates with each change of the scene
  float m_updateRate = 10;          // seconds of real time between two updates
  std::vector<Ref<PlayerContainer>> m_playerContainers;
};

}  // namespace game
