#include "game/services/SocialManager.h"

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/IGameModel.h"
#include "game/meta/server/Request.h"

namespace game {
namespace {

// For systems without a sign-in of their own. Every attempt to log in fails, so the device's account is used.
struct NoProvider final : ISocialProvider {
  bool IsLoggedIn() const override { return false; }
  std::string UserId() const override { return ""; }
  void Init(Delegate<> onInitialized) override { onInitialized(); }
  void Login(Delegate<> onLogin) override { onLogin(); }
  void Logout(Delegate<> onLogout) override { onLogout(); }
  void Uninit() override {}
};

struct ProviderTable {
  SocialManager::Providers providers;
  ProviderTable() { providers.emplace(SocialPlatform::Google, std::make_unique<NoProvider>()); }
};
Global<ProviderTable> table;

}  // namespace

SocialManager::Providers& SocialManager::AllProviders() { return table->providers; }

ISocialProvider* SocialManager::Find(SocialPlatform platform) {
  const auto found = table->providers.find(platform);
  return found == table->providers.end() ? nullptr : found->second.get();
}

std::vector<SocialPlatform> SocialManager::Platforms() const {
  std::vector<SocialPlatform> platforms;
  for (const auto& [platform, provider] : table->providers) platforms.push_back(platform);
  return platforms;
}

void SocialManager::Init() {
  m_starting = Platforms();
  for (const auto& [platform, provider] : table->providers) {
    provider->Init({this, [this, platform = platform] { OnInitialized(platform); }});
  }
}

void SocialManager::OnInitialized(SocialPlatform platform) {
  if (std::erase(m_starting, platform) > 0 && m_starting.empty()) Initialized.Raise();
}

void SocialManager::Uninit() {
  for (const auto& [platform, provider] : table->providers) provider->Uninit();
  Initialized.Clear();
  LoggedIn.Clear();
  LoggedOut.Clear();
}

bool SocialManager::IsLoggedIn(SocialPlatform platform) const {
  const ISocialProvider* provider = Find(platform);
  return provider && provider->IsLoggedIn();
}

std::optional<std::string> SocialManager::UserId(SocialPlatform platform) const {
  return IsLoggedIn(platform) ? std::optional(Find(platform)->UserId()) : std::nullopt;
}

void SocialManager::Login(SocialPlatform platform) {
  if (ISocialProvider* provider = Find(platform)) provider->Login({this, [this, platform] { OnLogin(platform); }});
}

void SocialManager::Logout(SocialPlatform platform) {
  if (ISocialProvider* provider = Find(platform)) provider->Logout({this, [this, platform] { OnLogout(platform); }});
}

// The account's id alone signs a player in, so it stays out of the log.
void SocialManager::OnLogin(SocialPlatform platform) {
  if (IsLoggedIn(platform)) {
    CinderLog::Log("--- --- --- OnLogin SUCCESS platform: {0}", EnumName(platform));
    m_gameModel->SavePlatformUserIds();
  } else {
    CinderLog::LogWarning("--- --- --- OnLogin FAILED platform: {0}", EnumName(platform));
    m_gameModel->RemovePlatformUserId(platform);
  }
  ClientServerController::Request().Login();
  LoggedIn.Raise(platform);
}

void SocialManager::OnLogout(SocialPlatform platform) {
  m_gameModel->RemovePlatformUserId(platform);
  ClientServerController::Request().Login();
  LoggedOut.Raise(platform);
}

void SocialServices(IIoC& ioc) { ioc.Register<ISocialManager, SocialManager>(); }

}  // namespace game
