// The whole start against a meta server whose pages the test writes.
#include "game/startup/GameInitializer.h"

#include <gtest/gtest.h>
#include <malloc.h>
#include <zip.h>

#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/net/Link.h"
#include "engine/testing/TestScene.h"
#include "game/data/Config.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/startup/tasks/InitTasks.h"

namespace game {
namespace {

// Packs one file and returns the archive's bytes. An old archive has to go first, since ZIP_CREATE
// would open it and add to it. The library reads the bytes only in zip_close, without a copy of
// its own, so they must live until then.
std::string Zip(const std::string& name, const std::string& bytes) {
  const std::filesystem::path path = Folders::Data() / "made.zip";
  std::filesystem::remove(path);
  zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
  zip_file_add(archive, name.c_str(), zip_source_buffer(archive, bytes.data(), bytes.size(), 0), ZIP_FL_ENC_UTF_8);
  zip_close(archive);
  return *ReadFile(path);
}

// One package in a manifest. The size stands last, after the last space, and two tests rely on
// that to replace it.
std::string Entry(const std::string& name, const std::string& bytes, const std::string& md5) {
  return R"({"Name": ")" + name + R"(", "Url": "default/)" + name + R"(.zip", "Md5": ")" + md5 + R"(", "Size": )" +
         std::to_string(bytes.size()) + "}";
}
std::string Manifest(const std::string& entries) { return R"({"levels": ["default"], "items": [)" + entries + "]}"; }

// A meta server that answers from a map and notes each request in order, so tests can tell what
// was downloaded and what came from elsewhere. A page that isn't in the map gets the default
// answer.
struct Pages : Server {
  std::map<std::string, std::string, std::less<>> pages;
  std::string asked;  // pages that were asked for since it was last cleared

  void Opened(int) override {}
  void Received(int, const Packet&) override {}
  void Closed(int) override {}
  void Step(double, double) override {}
  Answer Get(std::string_view target) override {
    asked += std::string(target) + "\n";
    const auto page = pages.find(target);
    return page == pages.end() ? Answer{} : Answer{.status = 200, .body = page->second};
  }
};

constexpr IServiceInitializer Services[] = {ClientSettingsInit, StreamingAssetsStorageServiceInitializer, CoreServices};

// Sets up a game with one package of its own, "ours", and a server that offers another, "cards".
// The texts of "hello" differ between the two, which shows where a text came from.
struct StartTest : testing::Test {
  StartTest() {
    // The attempts' waits of 1 and 2 seconds decide how long a start without a server takes in a
    // test below.
    TestScene::Put("Config/config.json", R"({"photonRoom": "1", "cdnUrl": "server://meta", "manifestPath": "list.json",
        "localePath": "server://meta/locales", "requestAttemptsTime": [1, 2], "networkLoaderType":
        "Cinderholt.Network.WebRequestBridge.HttpClientBackend.WebRequestFactory"})");
    TestScene::Put("Locales/languagesAll.json", R"([{"name": "English", "shortcut": "en"}])");
    TestScene::Put("Locales/en.json", R"({"hello": "built in", "downloading_text": "{0} of {1}"})");
    scene = std::make_unique<TestScene>();
    ControllersManager::Init();
    TheGame::SetServices(Services);
    Servers::Set("meta", meta);

    const std::string ours = Zip("Assets/Bundles/Ours.txt", "ours");
    WriteFile(Folders::Streaming() / "bundles/high/default/ours.zip", ours);
    WriteFile(Folders::Streaming() / "bundles/high/list.json", Manifest(Entry("ours", ours, Md5(ours))));
    cards = Zip("Assets/Bundles/Cards/A.prefab", R"({"children": [{"name": "Inside"}]})");
    meta->pages = {{"/locales/en.json", R"({"hello": "from the server"})"},
                   {"/1/high/list.json", Manifest(Entry("cards", cards, Md5(cards)))},
                   {"/1/high/default/cards.zip", cards}};
    // Stays empty until a start ends, so it serves both as the result and as the sign to stop
    // waiting.
    start.OnInitEnd += [this](bool isError, const std::string& message) { end = isError ? message : "well"; };
  }
  // Runs the start, and returns what the player is told.
  std::string Run() {
    end.clear();
    start.StartInit();
    scene->RunUntil([this] { return !end.empty(); });
    return end;
  }

  // Declared before the initializer, so the scene is still there when that is destroyed.
  std::unique_ptr<TestScene> scene;
  std::shared_ptr<Pages> meta = std::make_shared<Pages>();
  GameInitializer start;
  std::string cards, end;
};

// Gathers random digits up to 3 << 20 = 3,145,728 bytes. Being random, they can't be packed down
// to almost nothing, as a repeated letter would be.
std::string LargePackage() {
  std::string noise;
  while (noise.size() < 3 << 20) noise += SecretDigits();
  return Zip("Assets/Bundles/Cards/Large.txt", noise);
}

TEST_F(StartTest, TellsHowMuchOfItIsThere) {
  const std::string large = LargePackage(), digest = Md5(large);
  meta->pages["/1/high/list.json"] = Manifest(Entry("one", large, digest) + "," + Entry("other", large, digest));
  for (const char* page : {"/1/high/default/one.zip", "/1/high/default/other.zip"}) meta->pages[page] = large;
  std::string told;
  start.StartInit();
  scene->RunUntil([&] {
    // The text is empty once the run is freed, so the last one that said something is kept. The
    // built-in text "{0} of {1}" gives it its form.
    if (const std::string text = start.LoadingText(); !text.empty()) told = text;
    return !end.empty();
  });
  EXPECT_EQ(told, "1 of 3");
}

// The package's digest, not its size, tells whether it is the right one.
TEST_F(StartTest, APackageMayBeLargerThanItsManifestSays) {
  const std::string large = LargePackage();
  std::string entry = Entry("large", large, Md5(large));
  // Replaces all from the last space on, so that "Size": 1234} becomes "Size": 0}.
  entry.replace(entry.rfind(' '), entry.npos, "0}");
  meta->pages["/1/high/list.json"] = Manifest(entry);
  meta->pages["/1/high/default/large.zip"] = large;
  EXPECT_EQ(Run(), "well");
  const auto resources = TheGame::ioc().getClass<IResourceManager>();
  // The folder in the package is written "Cards", so this also shows that case doesn't matter in a
  // search.
  EXPECT_EQ(resources->GetResourceAll<TextAsset>("cards/").size(), 1);
  EXPECT_EQ(resources->GetResourceAll<TextAsset>("boxes/").size(), 0);
}

TEST_F(StartTest, BringsTextsAndPackagesAndKeepsThem) {
  std::string done;
  // Collects the names of finished tasks from the log, where the initializer writes one line for
  // each.
  Log::Received() += [&done](const LogRecord& record) {
    constexpr std::string_view mark = "QueueOnTaskDone ";
    if (record.text.starts_with(mark)) done += record.text.substr(mark.size()) + " ";
  };
  EXPECT_EQ(Run(), "well");
  EXPECT_EQ(done,
            "InitConfigTask InitLocalesTask InitNetworkTask InitStatisticsTask LoadLocaleTask "
            "LoadBundleManifiestRemote LoadBundleManifiestStreamingAssets LoadBundlesTask ");
  EXPECT_EQ(start.LoadingProgress(), 1);
  EXPECT_EQ(Locale::TryGet("hello"), "from the server");
  IResourceManager& resources = *TheGame::ioc().getClass<IResourceManager>();
  // Resources are named by their path below Assets/Bundles, without the extension.
  EXPECT_TRUE(resources.GetResource<SceneObject>("Cards/A"));
  EXPECT_EQ(meta->asked, "/locales/en.json\n/1/high/list.json\n/1/high/default/cards.zip\n");

  meta->asked.clear();
  ExecuteOnResetTask().Start();
  // The reset drops the texts, and a key without a text gives back the key itself.
  EXPECT_EQ(Locale::TryGet("hello"), "hello");
  EXPECT_EQ(Run(), "well");
  // Texts and list are asked for again, but the package is taken from what the first run kept.
  EXPECT_EQ(meta->asked, "/locales/en.json\n/1/high/list.json\n");
  EXPECT_TRUE(TheGame::ioc().getClass<IResourceManager>()->GetResource<SceneObject>("Cards/A"));
}

TEST_F(StartTest, AFaultIsToldAndTheNextTryWorks) {
  const std::string good = cards, texts = meta->pages["/locales/en.json"];
  struct Case {
    std::string page, bytes, told;
  };
  // Texts that can't be read end the start, and so does a package whose bytes don't match its
  // digest, be it cut short or one byte too long. A list that is broken or empty doesn't, because
  // the game has a package of its own. No run before the package cases has fetched a good copy, so
  // none can come from the cache.
  const Case cases[] = {
      {"/locales/en.json", "<html>Sign in to the hotel's network</html>", "Initializing queue error of task LLT : "},
      {"/locales/en.json", "", "Initializing queue error of task LLT : "},
      {"/1/high/default/cards.zip", good.substr(0, 50), "Initializing queue error of task LBT : Can't connect"},
      {"/1/high/default/cards.zip", good + "!", "Initializing queue error of task LBT : Can't connect"},
      {"/1/high/list.json", "<html>", "well"},
      {"/1/high/list.json", Manifest(""), "well"},
  };
  for (const Case& bad : cases) {
    // Only one page is bad at a time; the good one is put back below before the next case.
    const std::string before = std::exchange(meta->pages[bad.page], bad.bytes);
    EXPECT_EQ(Run(), bad.told) << bad.page;
    // Compares with 1 after success and with 0 after an error.
    EXPECT_EQ(start.LoadingProgress(), bad.told == "well");
    meta->pages[bad.page] = before;
  }
  EXPECT_EQ(Run(), "well");
  EXPECT_TRUE(TheGame::ioc().getClass<IResourceManager>()->GetResource<SceneObject>("Cards/A"));
}

TEST_F(StartTest, WithoutAServerItTriesAgainThenTells) {
  // A file in the data folder replaces only the keys that it names; the rest still comes from the
  // built-in configuration.
  WriteFile(Folders::Data() / "config.json", R"({"localePath": "server://nobody"})");
  const double began = Clock::Now();
  EXPECT_EQ(Run(), "Initializing queue error of task LLT : ");
  EXPECT_NEAR(Clock::Now() - began, 3, 0.2);  // the waits before the second and the third attempt
}

TEST_F(StartTest, WithoutPackagesFromTheServerOnePlaysWhatCameWithTheGame) {
  WriteFile(Folders::Data() / "config.json", R"({"cdnUrl": "server://nobody"})");
  EXPECT_EQ(Run(), "well");
  // With the server's list out of reach, the list that came with the game is used, and its one
  // text is there.
  EXPECT_EQ(TheGame::ioc().getClass<IResourceManager>()->GetResourceAll<TextAsset>("ours").size(), 1);
}

TEST_F(StartTest, AFullDiskOnlyCostsTheCache) {
  // A file of that name keeps the folder for downloaded packages from being made, so nothing can
  // be stored. The package must be usable all the same.
  WriteFile(Folders::Data() / "packages", "a file where the folder should be");
  EXPECT_EQ(Run(), "well");
  EXPECT_TRUE(TheGame::ioc().getClass<IResourceManager>()->GetResource<SceneObject>("Cards/A"));
}

TEST_F(StartTest, StopsWithoutAWord) {
  start.StartInit();
  start.StopQueue();
  // Gives a late answer time to arrive; OnInitEnd must not be raised after a stop.
  scene->Run(1);
  EXPECT_EQ(end, "");
  EXPECT_EQ(start.LoadingProgress(), 0);
}

TEST_F(StartTest, APackageThatCameWithTheGameIsNotDownloaded) {
  const std::string ours = *ReadFile(Folders::Streaming() / "bundles/high/default/ours.zip");
  // The server lists the very package that is in the streaming folder, with the same digest, so no
  // request for it follows.
  meta->pages["/1/high/list.json"] = Manifest(Entry("ours", ours, Md5(ours)));
  EXPECT_EQ(Run(), "well");
  EXPECT_EQ(meta->asked, "/locales/en.json\n/1/high/list.json\n");
}

TEST_F(StartTest, APackageListedTwiceIsDownloadedOnce) {
  const std::string entry = Entry("cards", cards, Md5(cards));
  // The same entry twice still leads to one request.
  meta->pages["/1/high/list.json"] = Manifest(entry + "," + entry);
  EXPECT_EQ(Run(), "well");
  EXPECT_EQ(meta->asked, "/locales/en.json\n/1/high/list.json\n/1/high/default/cards.zip\n");
}

TEST_F(StartTest, NonsenseInTheListsIsntFollowed) {
  std::string endless = Manifest(Entry("cards", cards, Md5(cards)));
  // The quote before Size stays, so the new text begins without one, and it closes the item and
  // the list itself. The number fits into 64 bits but is far beyond what any package could hold,
  // so the package isn't asked for and the start goes on.
  endless.replace(endless.find("Size"), endless.npos, "Size\": 9000000000000000000}]}");
  meta->pages["/1/high/list.json"] = endless;
  EXPECT_EQ(Run(), "well");
  EXPECT_EQ(meta->asked, "/locales/en.json\n/1/high/list.json\n");

  WriteFile(Folders::Data() / "config.json", R"({"networkLoaderType": "pigeon"})");
  // Unlike a bad list, an unknown loader ends the start, and the message repeats the name for
  // whoever wrote the configuration.
  EXPECT_EQ(Run(), "Initializing queue error of task INT : networkLoaderType \"pigeon\" isn't known");
}

TEST_F(StartTest, ADamagedBuiltInConfigurationIsTold) {
  // The text breaks off in the middle of the object. It is the built-in file, so nothing stands
  // behind it and the first task fails.
  TestScene::Put("Config/config.json", R"({"photonRoom": )");
  EXPECT_EQ(Run(), "Initializing queue error of task CON : Config/config is missing or damaged");
}

TEST_F(StartTest, RoundsLeaveNothingBehind) {
  // Bytes in use on the heap, as the C library counts them.
  const auto used = [] { return mallinfo2().uordblks; };
  const auto restart = [this] {
    ExecuteOnResetTask().Start();
    EXPECT_EQ(Run(), "well");
    // The log and the list of requests grow with each round and would look like a leak, so both
    // are emptied.
    scene->Log();
    meta->asked.clear();
  };
  constexpr int Rounds = 200, SmallestBlock = 32;  // bytes
  for (int i = 0; i < Rounds; ++i) restart();      // first, lists grow to the size that they need
  const std::size_t before = used();
  for (int i = 0; i < Rounds; ++i) restart();
  // One lost block of 32 bytes in each of 200 rounds would add 6400 bytes. The limit is half of
  // that, 3200, which leaves room for a little noise.
  EXPECT_LT(used(), before + Rounds * SmallestBlock / 2) << "not even one block in each";
}

}  // namespace
}  // namespace game
