#include "game/startup/tasks/InitTasks.h"

#include "engine/assets/Asset.h"
#include "engine/core/Engine.h"
#include "game/data/Config.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/texts/Locale.h"
#include "game/data/texts/RtlTextFixers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/services/StatisticSystem.h"
#include "game/startup/content/AssetManager.h"
#include "game/startup/content/ContentPackages.h"
#include "game/startup/web/WebRequest.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

void InitConfigTask::Start() {
  const auto builtIn = Resources::Load<TextAsset>("Config/config");
  if (!builtIn || !Config().AppendConfig(builtIn->text)) return Fail("Config/config is missing or damaged");
  Config::Load();
  CinderLog::LogWarning("Loaded bundle configs");
  Complete.Raise(*this);
}

void InitLocalesTask::Start() {
  SettingValue<std::string>& language = TheGame::ioc().getClass<IClientSettings>()->Common().Language;
  Config& config = Config::Instance();
  Locale::SetRtlFixer(std::make_unique<RegExpArabicFixer>());
  config.Lang = Locale::Load(language.Value(), config.Build().DefaultLocale);
  language.SetValue(config.Lang);
  Complete.Raise(*this);
}

void InitNetworkTask::Start() {
  const Config& config = Config::Instance();
  if (!WebRequestFactory::Init(config.NetworkLoaderType)) {
    return Fail("networkLoaderType \"" + config.NetworkLoaderType + "\" isn't known");
  }
  WebRequestFactory::SetTimeouts(config.RequestTimeout, config.BundleRequestTimeout);
  WebRequestFactory::SetProxiUrl(config.ProxyUrl);
  Complete.Raise(*this);
}

namespace {

template <class SessionEvent> void Send() {
  std::optional<SessionEvent> event = StatisticSystem::CreateEvent<SessionEvent>();
  if (!event) return;
  event->ClientVersion = Config::Instance().Version;
  StatisticSystem::SendEvent(*event);
}

// Reports the session once analytics runs. That is only after the sign-in, when the InitStatisticsTask has long ended.
struct SessionReport : Tracked {
  void Send() {
    StopListening();
    if (StatisticSystem::IsFirstSession()) {
      game::Send<SessionFirstInitEvent>();
    } else {
      game::Send<SessionInitEvent>();
    }
  }
  void Listen() {
    StopListening();
    StatisticSystem::InitDone() += {this, &SessionReport::Send};
  }
  void StopListening() { StatisticSystem::InitDone() -= {this, &SessionReport::Send}; }
};
Global<SessionReport> report;

}  // namespace

void InitStatisticsTask::Start() {
  StatisticSystem::Setup();
  report->Listen();
  Complete.Raise(*this);
}

void InitStatisticsTask::Stop() { report->StopListening(); }

LoadLocaleTask::LoadLocaleTask() : ILoadingTask(10, "LLT") {
  m_request.Complete += {this, &LoadLocaleTask::OnLoaded};
  m_request.Error += {this, [this](HttpRequest&) { Error.Raise(*this); }};
}

void LoadLocaleTask::OnLoaded(HttpRequest& request) {
  if (Locale::AddStrings(request.ResponseBody())) return Complete.Raise(*this);
  WebRequestFactory::ClearCachedItem(Config::Instance().GetUrl(UrlType::Locale));
  Error.Raise(*this);
}

void ExecuteOnResetTask::Start() {
  TheGame::ioc().getClass<IBundlesManager>()->UnloadAllBundles(true);
  TheGame::ioc().RemoveAll();
  Locale::Uninit();
  StatisticSystem::Uninit();
  const ControllersManager& controllers = ControllersManager::Instance();
  if (const auto assets = controllers.GetController<AssetManager>()) assets->Clear();
  if (const auto weapons = controllers.GetController<IWeaponInstantiationManager>()) weapons->Clear();
  Complete.Raise(*this);
}

}  // namespace game
