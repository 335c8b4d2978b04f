// What the player is told about errors and new versions, with a GUI that only keeps the dialogs.
#include <gtest/gtest.h>

#include "game/gui/SimpleDialog.h"
#include "game/meta/ErrorData.h"
#include "tests/TestClient.h"

namespace game {
namespace {

struct FakeGui final : Tracked, IGuiManager {
  inline static std::vector<Ref<SimpleDialog>> shown;
  inline static std::function<void()> countdown;  // of the last dialog that has one

  Ref<GuiControllerBase> Show(std::string_view, DisplayMode) override {
    return shown.emplace_back(SceneObject::Create("Dialog").Add<SimpleDialog>());
  }
  void Close(GuiControllerBase&, bool) override {}
  void CloseAll() override {}
  void CloseAll(std::function<bool(GuiControllerBase&)>) override {}
  void CloseAllExcept(const std::vector<std::string_view>&) override {}
  void ImmediatelyCloseAllExcept(const std::vector<std::string_view>&) override {}
  void CloseAllDialogs() override {}
  Ref<GuiControllerBase> GetStackLast(DisplayMode) const override { return nullptr; }
  std::vector<Ref<GuiControllerBase>> GetStack(DisplayMode) const override { return {}; }
  bool HasOpenWindows() const override { return false; }
  bool ModalWindowOpened() const override { return false; }
  int GetCurrentMaxSortingOrder() const override { return 0; }
  const std::vector<std::string>& OpenedGui() const override { return m_opened; }
  void OnAndroidBackButtonPressed() override {}
  void DisableBackButtonProcessing(bool) override {}
  void ShowAlert(std::string_view) override {}
  void ShowWarning(std::string_view, float) override {}
  void ShowMessage(std::string_view) override {}

 private:
  std::vector<std::string> m_opened;
};

}  // namespace

void GuiManagerInit(IIoC& services) { services.Register<IGuiManager, FakeGui>(); }
void SimpleDialog::InitOkDialogWithTimer(const OkTexts&, float, Action onFinish) { FakeGui::countdown = onFinish; }

namespace {

struct DialogsTest : testing::Test {
  DialogsTest() { FakeGui::shown.clear(); }
  ~DialogsTest() override { std::filesystem::remove_all(data); }
  void Raise(int seconds) {
    ControllersManager::Instance().Broadcaster().Invoke(
        BroadcasterEventCodes::ShowError,
        ErrorData{.Title = "Oh", .Seconds = seconds, .Handler = [this] { ++handled; }});
  }

  const std::filesystem::path data = std::filesystem::temp_directory_path() / "cinderholt-dialogs";
  std::shared_ptr<TestServer> server = std::make_shared<TestServer>(data);
  TestClient client{server};
  int handled = 0;
};

TEST_F(DialogsTest, ErrorsAreShownOneAtATimeAndAnsweredOnce) {
  EXPECT_TRUE(client.SignIn());
  Raise(0), Raise(0);
  ASSERT_EQ(FakeGui::shown.size(), 1u);
  FakeGui::shown[0]->OnCloseCallback.Raise();
  EXPECT_EQ(handled, 1);

  Raise(30);
  FakeGui::countdown();
  EXPECT_EQ(handled, 2);
  Raise(0);
  FakeGui::shown[1]->OnCloseCallback.Raise();
  EXPECT_EQ(handled, 2);
  FakeGui::shown[2]->OnCloseCallback.Raise();
  EXPECT_EQ(handled, 3);
}

TEST_F(DialogsTest, WhoDeclinesAnUpdatePlaysOn) {
  server->rules->versionStatus = "needUpdate";
  EXPECT_TRUE(client.Until([] { return !FakeGui::shown.empty(); }));
  client.scene.Frames(10);
  EXPECT_FALSE(ServerManager::isConnectMainServer());
  std::string opened;
  Device::Current().openUrl = [&](std::string_view url) { opened += url; };
  FakeGui::shown[0]->OnYesCallback.Raise();
  EXPECT_EQ(opened, "") << "no address of a store";
  FakeGui::shown[0]->OnNoCallback.Raise();
  EXPECT_TRUE(client.SignIn());
  EXPECT_NE(server->heard.find(R"(["auth_platform",{"lg":"phone_","tp":"DeviceId",)"), std::string::npos);
}

TEST_F(DialogsTest, AStartThatFailsIsAnError) {
  Servers::Set("meta", std::shared_ptr<Server>());
  EXPECT_TRUE(client.Until([] { return !FakeGui::shown.empty(); }));
  EXPECT_FALSE(ServerManager::isConnectMainServer());
}

}  // namespace
}  // namespace game
