// What the player is told about errors and new versions.
#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/meta/server/ErrorData.h"
#include "tests/TestClient.h"

namespace game {
namespace {

struct DialogsTest : testing::Test {
  DialogsTest() { SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas")); }

  // The handler notes the title, so Story() tells which errors were answered and in what order.
  void Raise(const std::string& title, int seconds = 0) {
    const ErrorData error{.Title = title, .Seconds = seconds, .Handler = [this, title] { story += title + " "; }};
    Broadcaster::Raise(error);
  }
  std::vector<Ref<SimpleDialog>> Dialogs() { return Gui().GetAll<SimpleDialog>(); }
  // Empties the story, so each check sees just what happened since the last one.
  std::string Story() { return std::exchange(story, {}); }

  // The order matters: the server needs the folder's path and the client needs the server, and
  // members are made from top to bottom.
  const TemporaryFolder data;
  std::shared_ptr<TestServer> server = std::make_shared<TestServer>(data.Path());
  TestClient client{server, "build/content"};
  std::string story;  // titles of the errors whose handlers were called
};

TEST_F(DialogsTest, ErrorsAreShownOneAtATimeAndAnsweredOnce) {
  EXPECT_TRUE(client.SignIn());
  // The second error comes while the first dialog is open: it gets no dialog, but its handler is
  // called along with the first.
  Raise("first"), Raise("hidden");
  ASSERT_EQ(Dialogs().size(), 1u);
  Dialogs()[0]->OnOk();
  EXPECT_EQ(Story(), "first hidden ");

  client.scene.Run(1);
  Raise("countdown", 2);
  // Longer than the countdown of 2, so the handler is called without a click.
  client.scene.Run(3);
  EXPECT_EQ(Story(), "countdown ");
  const Ref<SimpleDialog> stillOpen = Dialogs().at(0);
  Raise("next");
  // This dialog's handlers were called when its countdown ended, so its button must not answer for
  // "next".
  stillOpen->OnOk();
  EXPECT_EQ(Story(), "");
  Dialogs().back()->OnOk();
  EXPECT_EQ(Story(), "next ");
}

// A player who declines an update plays on, even after a look into the store. Closing the dialog declines, too.
TEST_F(DialogsTest, WhoWantsNoUpdatePlaysOn) {
  server->rules->versionStatus = "needUpdate";
  EXPECT_TRUE(client.Until([this] { return !Dialogs().empty(); }));
  client.scene.Run(1);
  EXPECT_FALSE(ServerManager::isConnectMainServer());
  Dialogs()[0]->OnYes();
  client.scene.Run(1);
  ASSERT_FALSE(Dialogs().empty()) << "back from the store he is asked again";
  Dialogs()[0]->Close();
  EXPECT_TRUE(client.SignIn());
  // Compares the start of the message, so the order of the keys in LoginPlatform counts.
  EXPECT_NE(server->heard.find(R"(["auth_platform",{"lg":"phone_","tp":"DeviceId",)"), std::string::npos);
}

TEST_F(DialogsTest, OnlyAStoresAddressIsOpened) {
  server->rules->versionStatus = "mustUpdate";
  Device::Current().openUrl = [this](std::string_view url) { story += url; };
  // The first address must not be opened; the second shows that the button does open one.
  for (const char* url : {"file:///etc/passwd", "https://store/game"}) {
    EXPECT_TRUE(client.Until([this] { return !Dialogs().empty(); }));
    Locale::AddStrings(std::map<std::string, std::string>{{"android_update_url", url}});
    Dialogs()[0]->OnOk();
    client.scene.Run(1);
    client.Manager->StartCheckServerStatus();
  }
  EXPECT_EQ(Story(), "https://store/game");
  EXPECT_FALSE(Dialogs().empty()) << "there is no other way on";
  EXPECT_FALSE(ServerManager::isConnectMainServer());
}

TEST_F(DialogsTest, AStartThatFailsIsAnError) {
  // With a null server the start can't succeed, and the player must get a dialog instead of
  // waiting on.
  Servers::Set("meta", std::shared_ptr<Server>());
  EXPECT_TRUE(client.Until([this] { return !Dialogs().empty(); }));
  EXPECT_FALSE(ServerManager::isConnectMainServer());
}

}  // namespace
}  // namespace game
