#include "game/data/Config.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/testing/TestScene.h"

namespace game {
namespace {

TEST(Config, LaterDocumentsChangeWhatTheyName) {
  TestScene::Put("Config/config.json",
                 R"({"version": "1.2", "Version": "other", "ServerType": "test", "buildType": "Ios",
      "cdnUrl": "http://cdn/", "manifestPath": "bundles/manifest.7.json", "requestAttemptsTime": [1, 2, 5]})");
  TestScene::Put("Config/configAndroid.json", R"({"buildType": 0, "localePath": "L", "Lang": "de"})");
  TestScene scene;
  WriteFile(Folders::Data() / "config.json", "\xEF\xBB\xBF{\"cdnUrl\": \"http://own\", \"ManifestVersion\": 3}");
  const Config& config = Config::Load();
  EXPECT_EQ(config.Version, "1.2");
  EXPECT_EQ(config.ServerType(), "prod");
  EXPECT_EQ(config.Platform(), "android");
  EXPECT_EQ(config.Build().DefaultLocale, "ru");
  EXPECT_EQ(config.GetUrl(UrlType::Manifest), "http://own/bundles/manifest.7.json");
  EXPECT_EQ(config.GetUrl(UrlType::AssetsManifest), "http://own");
  EXPECT_EQ(config.GetUrl(UrlType::Locale), "L/de.json");
  EXPECT_EQ(config.ManifestVersion(), 7);
  EXPECT_EQ(config.MaxRetries(), 3);
  EXPECT_EQ(config.GetRetryDelay(2), 5);
  EXPECT_EQ(scene.Log(), "");

  Config::Instance().UpdateVersion("7", "1.3");
  EXPECT_EQ(config.PhotonRoom + " " + config.Version, "7 1.3");
}

TEST(Config, TheLastVersionThatAFolderNamesCounts) {
  const TemporaryFolder folder;
  const std::string root = folder.Path().string() + "/";
  EXPECT_EQ(ConfigUtils::GetVersion(root), "");
  WriteFile(root + "Config/config.json", R"({"version": "1.2"})");
  WriteFile(root + "Config/configAndroid.json", R"({"buildType": 0})");
  EXPECT_EQ(ConfigUtils::GetVersion(root), "1.2");
  WriteFile(root + "Config/configAndroid.json", R"({"version": 3})");
  EXPECT_EQ(ConfigUtils::GetVersion(root), "3");
}

TEST(Config, DamagedDocumentsAreLeftOutWithOneLine) {
  for (const std::string_view damaged :
       {"{\"version\": ", "[\"9\"]", R"({"version": "9", "buildType": "Toaster"})",
        R"({"version": "9", "buildType": 9})", R"({"version": "9", "requestTimeout": "soon"})"}) {
    TestScene::Put("Config/config.json", R"({"version": "1", "buildType": 3})");
    TestScene scene;
    WriteFile(Folders::Data() / "config.json", damaged);
    const Config& config = Config::Load();
    EXPECT_EQ(config.Version, "1") << damaged;
    EXPECT_EQ(config.Platform(), "ios");
    const std::string log = scene.Log();
    EXPECT_EQ(std::ranges::count(log, '\n'), 1) << log;
  }
}

TEST(Config, ManifestsAreNumberedByName) {
  TestScene scene;
  Config& config = Config::Create();
  const std::pair<const char*, int> cases[] = {{"", 0},         {"manifest", 0}, {"manifest.json", 0},
                                               {"12.json", 12}, {"m.x.json", 0}, {"a.b/m.12.json", 12},
                                               {".json", 0}};
  for (const auto& [url, version] : cases) {
    config.ManifestUrl = url;
    EXPECT_EQ(config.ManifestVersion(), version) << url;
  }
}

}  // namespace
}  // namespace game
