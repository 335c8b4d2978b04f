#include "game/data/sheets/RuntimePresetUpdater.h"

#include "engine/assets/Record.h"
#include "engine/net/Http.h"
#include "game/data/Config.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

std::string CSVUtils::URL(std::string_view sheet) {
  const Config& config = Config::Instance();
  return Format("{0}/spreadsheets/d/{1}/gviz/tq?tqx=out:csv&sheet={2}", config.SheetsUrl, config.SheetsKey,
                UrlEncode(sheet));
}

Routine CSVUtils::LoadSheetsProcess(Delegate<const LoadedSheetData&> sheetLoaded) {
  for (const std::string_view name : Sheet::All) {
    const HttpRequest request(URL(name));
    co_await until([&request] { return request.IsDone(); });
    if (!request.Error().empty()) CinderLog::LogError("Error: {0}", request.Error());
    sheetLoaded({std::string(name), request.Error().empty(), request.Body()});
  }
}

void RuntimePresetUpdater::OnCreate() {
  if (!m_generalSettings) return CinderLog::LogError("General settings not assigned");
  Scenes::ActiveChanged() += {this, &RuntimePresetUpdater::OnActiveSceneChanged};
  StartRoutine(UpdatePeriodically());
}

bool RuntimePresetUpdater::MayUpdate() const {
  return m_generalSettings && m_generalSettings->runtimePresetsUpate && !Config::Instance().SheetsUrl.empty() &&
         SettingsModel::Instance().DownloadPresets();
}

Routine RuntimePresetUpdater::UpdatePeriodically() {
  co_await realSeconds(m_updateRate);
  while (IsEnabled()) {
    if (m_usePeriodicUpdate && MayUpdate()) {
      co_await Restore();
      co_await realSeconds(m_updateRate);
    } else {
      co_await nextFrame();
    }
  }
}

Routine RuntimePresetUpdater::Restore() {
  return CSVUtils::LoadSheetsProcess({this, &RuntimePresetUpdater::OnSheetLoaded});
}

void RuntimePresetUpdater::OnActiveSceneChanged(const Scene&) {
  if (!m_usePeriodicUpdate && MayUpdate()) StartRoutine(Restore());
}

void RuntimePresetUpdater::OnSheetLoaded(const LoadedSheetData& sheet) {
  if (!SettingsModel::Instance().DownloadPresets()) return;
  if (!sheet.Success) return CinderLog::LogError("{0} not loaded", sheet.SheetName);
  for (const Ref<PlayerContainer>& container : m_playerContainers) {
    if (container) container->TryRestoreFromSheet(sheet);
  }
}

static const Registered<RuntimePresetUpdater> registered;
static const Registered<GeneralContainer> settings;

}  // namespace game
