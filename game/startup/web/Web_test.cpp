#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/net/Link.h"
#include "engine/testing/TestScene.h"
#include "game/startup/web/CacheProvider.h"
#include "game/startup/web/HttpRequest.h"
#include "game/startup/web/WebRequest.h"

namespace game {
namespace {

constexpr std::string_view OwnClient = "Cinderholt.Network.WebRequestBridge.HttpClientBackend.WebRequestFactory",
                           EngineClient = "Cinderholt.Network.WebRequestBridge.EngineBackend.WebRequestFactory";

TEST(CacheProvider, KeepsOneVersionOfEachAnswer) {
  TestScene scene;
  EXPECT_EQ(CacheName("abc"), "1099313834");
  EXPECT_EQ(CacheName(""), "371857150");
  {
    CacheProvider cache;
    EXPECT_FALSE(cache.GetBytes("1099313834"));
    cache.SetBytes("1099313834", 2, "two");
  }
  const std::filesystem::path folder = Folders::Data() / "UWStorage";
  EXPECT_EQ(ReadFile(folder / "cbb228c7d6b067b3571c0a09e11579a2"), "two");
  EXPECT_EQ(ReadFile(folder / "content.json"), "\xEF\xBB\xBF{\"cbb228c7d6b067b3571c0a09e11579a2\":2}");

  CacheProvider cache;
  EXPECT_EQ(cache.GetBytes("1099313834", 2), "two");
  EXPECT_FALSE(cache.GetBytes("1099313834", 3));
  EXPECT_EQ(cache.GetBytes("1099313834", -1), "two");
  cache.ClearCache("1099313834");
  EXPECT_EQ(cache.GetVersion("1099313834"), -1);

  WriteFile(folder / "content.json", "{\"cut off");
  EXPECT_EQ(CacheProvider().GetVersion("1099313834"), -1);
}

// Answers with the status that the address ends with, and counts the requests.
struct Statuses : Server {
  int count = 0;
  std::string body = "body";
  void Opened(int) override {}
  void Received(int, const Packet&) override {}
  void Closed(int) override {}
  void Step(double, double) override {}
  Answer Get(std::string_view target) override {
    ++count;
    return {.status = std::stoi(std::string(target.substr(1))), .body = body};
  }
};

struct WebTest : testing::Test {
  WebTest() { Servers::Set("web", server); }
  // "done" or "error", with what came.
  std::string Ask(std::string url, WebRequestSettings settings = {}) {
    std::string story;
    const auto request = WebRequestFactory::CreateWebRequest(std::move(url), std::move(settings));
    request->OnDone += [&](WebRequestBase& done) { story += "done " + done.Bytes(); };
    request->OnError += [&](WebRequestBase& failed) {
      story += "error " + std::to_string(int(failed.ErrorCode())) + " " + failed.ErrorMessage();
    };
    request->StartRequest();
    EXPECT_TRUE(scene.RunUntil([&] { return request->Poll(); }));
    return story;
  }
  TestScene scene;
  std::shared_ptr<Statuses> server = std::make_shared<Statuses>();
};

TEST_F(WebTest, BackendsDifferInWhatTheyTakeForASuccess) {
  EXPECT_THROW(WebRequestFactory::CreateWebRequest("x"), std::logic_error);
  EXPECT_FALSE(WebRequestFactory::Init("Nobody"));
  struct Case {
    std::string url, ownClient, engineClient;
  };
  const Case cases[] = {
      {"server://web/200", "done body", "done body"},
      {"server://web/201", "done body", "done body"},
      {"server://web/204", "error 1 body", "done body"},
      {"server://web/404", "error 1 body", "error 1 404 Not Found"},
      {"server://nobody", "error 1 There is no server of that name", "error 1 There is no server of that name"}};
  for (const Case& one : cases) {
    EXPECT_TRUE(WebRequestFactory::Init(OwnClient));
    EXPECT_EQ(Ask(one.url), one.ownClient);
    EXPECT_TRUE(WebRequestFactory::Init(EngineClient));
    EXPECT_EQ(Ask(one.url), one.engineClient);
  }
}

TEST_F(WebTest, AVersionIsAskedForOnce) {
  EXPECT_TRUE(WebRequestFactory::Init(OwnClient));
  for (int i = 0; i < 3; ++i) EXPECT_EQ(Ask("server://web/200", {.version = 7}), "done body");
  EXPECT_EQ(server->count, 1);
  for (int i = 0; i < 3; ++i) Ask("server://web/200", {.version = 8});
  EXPECT_EQ(server->count, 2);
  WebRequestFactory::ClearCachedItem("server://web/200");
  Ask("server://web/200", {.version = 8});
  EXPECT_EQ(server->count, 3);
}

TEST_F(WebTest, APackageMustBeWhatWasAskedFor) {
  EXPECT_TRUE(WebRequestFactory::Init(OwnClient));
  EXPECT_EQ(Ask("server://web/200", {.md5 = Md5("other")}), "error 3 CRC Mismatch");
  EXPECT_EQ(Ask("server://web/200", {.md5 = Md5("body")}), "error 4 Bundle is null");
  WebRequestFactory::Cache().SetBytes(CacheName("server://web/200"), 7, "damaged");
  Ask("server://web/200", {.version = 7, .md5 = Md5("body")});
  EXPECT_EQ(server->count, 3);
}

TEST_F(WebTest, FormsAreEncoded) {
  EXPECT_TRUE(WebRequestFactory::Init(OwnClient));
  const Headers fields = {{"lang", "en"}, {"name", "Zoë & co"}};
  EXPECT_EQ(WebRequestFactory::CreateWebRequest("x", {.form = fields})->RequestBody(),
            "lang=en&name=Zo%C3%AB%20%26%20co");
}

TEST_F(WebTest, AnAnswerMayHaveToBeJson) {
  EXPECT_TRUE(WebRequestFactory::Init(OwnClient));
  JsonLoader<std::vector<int>> loader;
  const std::tuple<const char*, LoaderErrorCode, std::size_t> answers[] = {{"[1, 2]", LoaderErrorCode::None, 2},
                                                                           {"", LoaderErrorCode::WrongJson, 0},
                                                                           {"<html>", LoaderErrorCode::WrongJson, 0}};
  for (const auto& [body, code, size] : answers) {
    server->body = body;
    loader.Load(WebRequestFactory::CreateWebRequest("server://web/200"));
    EXPECT_TRUE(scene.RunUntil([&loader] { return loader.Done(); }));
    EXPECT_EQ(loader.ErrorCode(), code) << body;
    EXPECT_EQ(loader.Data().size(), size);
  }
}

struct Note final : ResponseHandler {
  Note(std::string& allNotes, std::string itsNote, bool isToGoOn)
      : notes(allNotes), note(std::move(itsNote)), keepsGoing(isToGoOn) {}
  bool ProcessAction(HttpRequest&) override {
    notes += note;
    return keepsGoing;
  }
  std::string& notes;
  std::string note;
  bool keepsGoing;
};

TEST_F(WebTest, TheInnermostHandlerWorksFirstAndAnyOfThemEndsTheRequest) {
  HttpRequest request(UrlType::Locale);
  std::string notes;
  Note outer(notes, "outer", true);
  outer.AddHandler(std::make_unique<Note>(notes, "middle ", true));
  EXPECT_TRUE(outer.Handle(request));
  outer.AddHandler(std::make_unique<Note>(notes, "; inner ", false));
  EXPECT_FALSE(outer.Handle(request));
  EXPECT_EQ(notes, "middle outer; inner middle outer");
}

}  // namespace
}  // namespace game
