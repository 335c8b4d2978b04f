#pragma once
#include <map>
#include <memory>

#include "game/foundation/TheGame.h"
#include "game/services/ISocialProvider.h"

namespace game {

struct IGameModel;

// After each attempt to log in or out, the client signs in to the meta server anew: with the first social account that
// it has now, else with the device's.
class SocialManager final : public Tracked, public ISocialManager {
 public:
  using Providers = std::map<SocialPlatform, std::unique_ptr<ISocialProvider>>;
  // Add a provider here for a system that has a sign-in of its own. The providers outlive every SocialManager.
  static Providers& AllProviders();

  ~SocialManager() override { Uninit(); }

  std::vector<SocialPlatform> Platforms() const override;
  void Init() override;
  void Uninit() override;
  bool IsLoggedIn(SocialPlatform) const override;
  void Login(SocialPlatform) override;
  void Logout(SocialPlatform) override;
  std::optional<std::string> UserId(SocialPlatform) const override;

 private:
  static ISocialProvider* Find(SocialPlatform);  // null: nobody provides it
  void OnInitialized(SocialPlatform);
  void OnLogin(SocialPlatform);
  void OnLogout(SocialPlatform);

  std::vector<SocialPlatform> m_starting;  // platforms whose provider hasn't reported yet
  LazyInjection<IGameModel> m_gameModel;
};

}  // namespace game
