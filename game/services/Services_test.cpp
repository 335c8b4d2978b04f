// Sign-in and analytics of a client with the local meta server.
#include <gmock/gmock.h>

#include "engine/assets/Json.h"
#include "engine/core/Files.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/data/Config.h"
#include "game/data/settings/IClientSettings.h"
#include "game/screens/SocialSignIn.h"
#include "game/services/AnalyticsFile.h"
#include "game/services/SocialManager.h"
#include "game/services/StatisticSystem.h"
#include "tests/TestClient.h"

namespace game {
namespace {

using testing::HasSubstr;
using testing::Not;

// Logs in with the account `expected`; if that is empty, the attempt fails.
struct FakeProvider final : ISocialProvider {
  std::string expected, user;
  bool IsLoggedIn() const override { return !user.empty(); }
  std::string UserId() const override { return user; }
  void Init(Delegate<> onInitialized) override { onInitialized(); }
  void Login(Delegate<> onLogin) override {
    user = expected;
    onLogin();
  }
  void Logout(Delegate<> onLogout) override { user.clear(), onLogout(); }
  void Uninit() override {}
};

struct ServicesTest : testing::Test {
  FakeProvider& Provide(SocialPlatform platform) {
    auto made = std::make_unique<FakeProvider>();
    FakeProvider& provider = *made;
    SocialManager::AllProviders()[platform] = std::move(made);
    return provider;
  }
  ISocialManager& Social() { return *TheGame::ioc().getClass<ISocialManager>(); }

  // The accounts with which the client has signed in since the last call.
  std::string SignIns() {
    client.scene.Frames(3);
    std::string accounts;
    std::istringstream heard(std::exchange(server->heard, {}));
    for (std::string line; std::getline(heard, line);) {
      const Json command = *ParseJson(line);
      if (command[0] != "auth_platform") continue;
      accounts += command[1]["tp"].get<std::string>() + " " + command[1]["lg"].get<std::string>() + ", ";
    }
    return accounts;
  }

  std::vector<Json> Events() {
    std::vector<Json> events;
    std::istringstream file(ReadFile(Folders::Data() / AnalyticsFile::FileName).value_or(""));
    for (std::string line; std::getline(file, line);) events.push_back(*ParseJson(line));
    return events;
  }
  std::string EventNames() {
    std::string names;
    for (const Json& event : Events()) names += event["event"].get<std::string>() + " ";
    return names;
  }

  const TemporaryFolder folder;
  std::shared_ptr<TestServer> server = std::make_shared<TestServer>(folder.Path());
  TestClient client{server};
};

TEST_F(ServicesTest, TheDeviceIsTheAccountWithoutASocialOne) {
  ASSERT_TRUE(client.SignIn());
  EXPECT_EQ(SignIns(), "DeviceId phone_, ");
  EXPECT_FALSE(Social().IsLoggedIn(SocialPlatform::Google));
}

TEST_F(ServicesTest, TheFirstSocialAccountSignsIn) {
  FakeProvider &facebook = Provide(SocialPlatform::Facebook), &google = Provide(SocialPlatform::Google);
  facebook.expected = "ann";
  google.expected = "ann@g";
  ASSERT_TRUE(client.SignIn());
  EXPECT_EQ(SignIns(), "Google ann@g, ");
  std::string story;
  Social().LoggedIn += [&](SocialPlatform platform) { story += "+" + std::string(EnumName(platform)) + " "; };
  Social().LoggedOut += [&](SocialPlatform platform) { story += "-" + std::string(EnumName(platform)) + " "; };
  auto& image = SceneObject::Create("image", SceneObject::Create("button")).Add<Image>();
  auto& text = client.scene.Add<Text>();
  SocialSignIn button(image, text);
  EXPECT_EQ(text.text, "sign_in");
  button.LogInOrOut();
  EXPECT_EQ(SignIns(), "Facebook ann, ");
  EXPECT_EQ(text.text, "sign_out");
  Social().Login(SocialPlatform::GameCenter);  // nobody provides it
  EXPECT_EQ(SignIns(), "");
  button.LogInOrOut();
  EXPECT_EQ(SignIns(), "Google ann@g, ");
  EXPECT_EQ(text.text, "sign_in");
  google.expected = "";
  Social().Login(SocialPlatform::Google);
  EXPECT_EQ(SignIns(), "DeviceId phone_, ");
  EXPECT_EQ(story, "+Facebook -Facebook +Google ");
  EXPECT_THAT(client.scene.Log(), Not(HasSubstr("ann")));
}

TEST_F(ServicesTest, EventsWaitForThePlayer) {
  EXPECT_FALSE(StatisticSystem::CreateEvent<LevelUpEvent>());
  ASSERT_TRUE(client.Until([] { return StatisticSystem::CreateEvent<LevelUpEvent>().has_value(); }));
  EXPECT_TRUE(StatisticSystem::IsFirstSession());
  StatisticSystem::SendEvent(*StatisticSystem::CreateEvent<LevelUpEvent>());
  StatisticSystem::SendEvent(*StatisticSystem::CreateEvent<SessionInitEvent>(), {{"shop", "\"A\""}});
  EXPECT_EQ(EventNames(), "");
  ASSERT_TRUE(client.SignIn());
  auto step = StatisticSystem::CreateEvent<BattleStartTutorialStepEvent>();
  step->TutorialStep = 2;
  StatisticSystem::SendEvent(*step);
  ASSERT_EQ(EventNames(), "levelUp sessionInit sessionFirstInit battleStartTutorialStep ");

  const std::vector<Json> events = Events();
  EXPECT_EQ(events[0]["parameters"].dump(), Format(R"({"social":"guest","clientVersion":"{0}","platform":"ios",)"
                                                   R"("userCountry":"US","developerFlag":false,"userLevel":0})",
                                                   Config::Instance().Version));
  EXPECT_EQ(events[1]["parameters"]["currencySoftCurrent"], Profile().Resources().Soft);
  EXPECT_GT(Profile().Resources().Soft, 0);
  EXPECT_EQ(events[1]["parameters"]["shop"], "\"A\"");
  EXPECT_EQ(events[3]["parameters"]["tutorialStep"], 2);
  EXPECT_EQ(events[3]["parameters"]["socialId"], Profile().Id());
  EXPECT_EQ(events[3]["parameters"]["developerFlag"], false);
  EXPECT_EQ(events[3]["parameters"]["userLevel"], Profile().PlayerDynamicInfo().Level);

  StatisticSystem::Setup();
  EXPECT_FALSE(StatisticSystem::IsFirstSession());
  Config::Instance().DeltaDnaDisabled = true;
  StatisticSystem::SendEvent(LevelUpEvent());
  EXPECT_EQ(Events().size(), 4u);
}

TEST_F(ServicesTest, ChangedSettingsAreReported) {
  SettingValue<float>& volume = TheGame::ioc().getClass<IClientSettings>()->Sound().MusicLevel;
  volume.SetValue(0.25f);
  ASSERT_TRUE(client.SignIn());
  volume.SetValue(0.5f);
  ASSERT_EQ(EventNames(), "sessionFirstInit options ");
  EXPECT_EQ(Events()[1]["parameters"]["optionSwitch"], "0.5");
  EXPECT_NE(Events()[1]["parameters"]["optionName"], "0.5");
}

TEST_F(ServicesTest, MatchesTellWhatIsCarried) {
  ASSERT_TRUE(client.SignIn());
  client.scene.Log();
  MatchQuitEvent quit;
  quit.FillMatchData();
  EXPECT_EQ(quit.CharacterName, Profile().Name());
  EXPECT_EQ(quit.MatchAllies, "[]");
  EXPECT_FALSE(quit.MatchID || quit.MatchMap);
  EXPECT_THAT(*quit.MatchWeapons, HasSubstr(R"("level":0},"slot2":{"name":")"));
  EXPECT_THAT(client.scene.Log(), HasSubstr("CurrentMatchInfo == null"));
}

}  // namespace
}  // namespace game
