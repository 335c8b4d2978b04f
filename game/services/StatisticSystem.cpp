#include "game/services/StatisticSystem.h"

#include <array>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "game/data/Config.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/services/AnalyticsFile.h"
#include "game/services/ISocialManager.h"

namespace game {
namespace {

constexpr std::string_view IsNotFirstSessionKey = "secondTimeLoading";

struct SocialCode {
  SocialPlatform platform;
  const char* code;
};
constexpr SocialCode SocialCodes[] = {
    {SocialPlatform::Facebook, "fb"}, {SocialPlatform::Google, "gp"}, {SocialPlatform::GameCenter, "gc"}};

std::optional<std::string> NotEmpty(std::string text) {
  return text.empty() ? std::nullopt : std::optional(std::move(text));
}

// Fills in the fields that every event carries.
struct TrackingEventFactory {
  std::string UserId;  // empty: nobody is signed in

  void Stamp(TrackEventRequest& event) const;

 private:
  static void AddSocialAccount(TrackEventRequest& event);
};

void TrackingEventFactory::AddSocialAccount(TrackEventRequest& event) {
  const Ref<ISocialManager> social = TheGame::ioc().getClass<ISocialManager>();
  for (const auto& [platform, code] : SocialCodes) {
    if (!social || !social->IsLoggedIn(platform)) continue;
    event.Social = code;
    event.SocialId = social->UserId(platform);
    return;
  }
}

void TrackingEventFactory::Stamp(TrackEventRequest& event) const {
  const Device& device = Device::Current();
  event.Social = "guest";
  event.SocialId = NotEmpty(UserId);
  event.ClientVersion = Config::Instance().Version;
  event.Platform = device.system.starts_with("Android") ? "android" : "ios";
  event.UserCountry = NotEmpty(Locale::CountryShortName(device.language));
  if (UserId.empty()) return;
  event.UserLevel = Profile().PlayerDynamicInfo().Level;
  event.DeveloperFlag = Profile().Adm() > PlayerState::AdminAccess::Player;
  AddSocialAccount(event);
}

}  // namespace

class Statistics : public Tracked {
 public:
  using Message = StatisticSystem::Message;

  Statistics() { IClientSettings::OptionStored() += {this, &Statistics::OnOptionStored}; }

  AnalyticsFile service;
  std::vector<Message> pending;
  std::optional<TrackingEventFactory> factory;  // none before Setup and after Uninit
  bool isInited = false, isFirstSession = false;
  Event<> initDone;

  void Record(const Message& message) { service.Record(message.name, message.parameters()); }
  void StartService() {
    service.Start(factory->UserId, Config::Instance().Version);
    CinderLog::Log("Pending analytics events: {0}", pending.size());
    for (const Message& message : std::exchange(pending, {})) Record(message);
  }

 private:
  void OnOptionStored(std::string_view key, std::string_view value) {
    auto event = isInited ? StatisticSystem::CreateEvent<OptionsEvent>() : std::nullopt;
    if (!event) return;
    event->OptionName = key;
    event->OptionSwitch = value;
    StatisticSystem::SendEvent(*event);
  }
};

namespace {

Global<Statistics> statistics;

}  // namespace

void StatisticSystem::AppStart() { statistics->pending.clear(); }

void StatisticSystem::Setup() {
  statistics->isFirstSession = !PlayerPrefsWrapper::HasKey(IsNotFirstSessionKey);
  if (statistics->isFirstSession) PlayerPrefsWrapper::SetInt(IsNotFirstSessionKey, 1);
  statistics->factory.emplace();
}

void StatisticSystem::InitWithUserId(std::string_view playerId) {
  Statistics& system = *statistics;
  if (system.factory) system.factory->UserId = playerId;
  const bool isRunning = system.service.UserId() == playerId;
  if (system.factory && !playerId.empty() && !isRunning && !Config::Instance().DeltaDnaDisabled) system.StartService();
  system.isInited = true;
  system.initDone.Raise();
}

void StatisticSystem::Uninit() {
  statistics->initDone.Clear();
  statistics->factory.reset();
}

bool StatisticSystem::Inited() { return statistics->isInited; }
bool StatisticSystem::IsFirstSession() { return statistics->isFirstSession; }
Event<>& StatisticSystem::InitDone() { return statistics->initDone; }

bool StatisticSystem::Stamp(TrackEventRequest& event) {
  if (statistics->factory) statistics->factory->Stamp(event);
  return statistics->factory.has_value();
}

std::string StatisticSystem::Add(const Parameters& extra, std::string json) {
  for (const auto& [name, value] : extra)
    json.insert(json.size() - 1, "," + WriteJson(name) + ":" + WriteJson(value));  // json always has fields already
  return json;
}

void StatisticSystem::Send(Message message) {
  if (Config::Instance().DeltaDnaDisabled) return;
  if (statistics->service.UserId().empty()) {
    statistics->pending.push_back(std::move(message));
  } else {
    statistics->Record(message);
  }
}

void BaseSessionEvent::ReadProfile() {
  if (Profile().Id().empty()) return;
  const PlayerResources& resources = Profile().Resources();
  UserXP = resources.Exp;
  CurrencySoftCurrent = resources.Soft;
  CurrencyHardCurrent = resources.Hard;
}

}  // namespace game
