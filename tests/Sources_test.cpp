// Rules for the sources that no compiler checks, like who may include whom.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <map>
#include <regex>
#include <set>

#include "engine/assets/Record.h"
#include "engine/core/Files.h"
#include "engine/net/Calls.h"
#include "engine/testing/Stored.h"
#include "engine/testing/TestScene.h"
#include "game/data/settings/ClientSettingsPreset.h"
#include "game/foundation/events/PhotonEventsManager.h"
#include "game/gui/GuiController.h"
#include "game/meta/GameModeType.h"
#include "game/meta/server/Pushed.h"
#include "tests/OtherContent.h"

namespace game {
namespace {

namespace fs = std::filesystem;

struct Source {
  fs::path path;
  std::string text;

  // What the pattern's first group finds, everywhere in the text.
  std::set<std::string> All(const std::regex& pattern) const {
    std::set<std::string> found;
    for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match)
      found.insert((*match)[1]);
    return found;
  }
  std::set<std::string> Includes() const {
    static const std::regex include("#include \"([^\"]+)\"");
    return All(include);
  }
  // Tests may use everything.
  bool IsForTests() const {
    static const std::regex forTests("(_test|_bench|_fuzz)$|^Test");
    return std::regex_search(path.stem().string(), forTests);
  }
};

const std::vector<Source>& Sources() {
  static const std::vector<Source> sources = [] {
    std::vector<Source> read;
    for (const char* top : {"engine", "game", "backend", "content"})
      for (const fs::path& file : fs::recursive_directory_iterator(top))
        if (file.extension() == ".h" || file.extension() == ".cpp") read.push_back({file, *engine::ReadFile(file)});
    return read;
  }();
  return sources;
}

// "game/gui" of "game/gui/file/A.h".
fs::path Subsystem(const fs::path& path) { return *path.begin() / *std::next(path.begin()); }

TEST(Sources, IncludeOneWay) {
  const std::map<std::string, std::set<std::string>> allowed = {{"engine", {"engine"}},
                                                                {"game", {"game", "engine"}},
                                                                {"backend", {"backend", "engine"}},
                                                                {"content", {"content", "engine", "game"}}};
  for (const Source& source : Sources()) {
    if (source.IsForTests()) continue;
    for (const fs::path included : source.Includes())
      EXPECT_TRUE(allowed.at(*source.path.begin()).contains(*included.begin())) << source.path << " has " << included;
  }
}

// Headers include no components of other subsystems, only interfaces like IPlayerController.h. Exceptions: foundation
// and data are there for everybody, and a class has to see its base class.
TEST(Sources, ShowOtherSubsystemsOnlyInterfaces) {
  for (const Source& source : Sources()) {
    if (*source.path.begin() != "game" || source.path.extension() != ".h" || source.IsForTests()) continue;
    for (const fs::path included : source.Includes()) {
      const fs::path owner = Subsystem(included);
      if (*owner.begin() != "game") continue;
      if (owner == Subsystem(source.path) || owner == "game/foundation" || owner == "game/data") continue;
      const engine::TypeInfo* type = engine::FindType(included.stem().string());
      const bool isBase = source.text.find(" : public " + included.stem().string()) != std::string::npos;
      EXPECT_TRUE(!type || !type->component || isBase) << source.path << " has " << included;
    }
  }
}

// `known` has the faults of today. They may only become fewer.
void ExpectOnly(const std::set<std::string>& known, const std::set<std::string>& now, const char* fault) {
  for (const std::string& one : now) EXPECT_TRUE(known.contains(one)) << one << fault;
  for (const std::string& one : known) EXPECT_TRUE(now.contains(one)) << "is mended, so take it off the list: " << one;
}

// Two folders that include each other can't be read, built or tested one without the other. `known` lists those of
// today: it may only become shorter.
TEST(Sources, KnowOtherFoldersInOneDirection) {
  std::set<std::pair<std::string, std::string>> arrows;
  for (const Source& source : Sources()) {
    if (source.IsForTests()) continue;
    for (const fs::path included : source.Includes()) arrows.emplace(Subsystem(source.path), Subsystem(included));
  }
  std::set<std::string> both;
  for (const auto& [from, to] : arrows)
    if (from < to && arrows.contains({to, from})) both.insert(from + " " + to);
  const std::set<std::string> known = {
      "engine/assets engine/core",   "game/abilities game/player",    "game/abilities game/presentation",
      "game/abilities game/weapons", "game/arsenal game/lobby",       "game/arsenal game/screens",
      "game/audio game/weapons",     "game/battle game/input",        "game/battle game/meta",
      "game/battle game/player",     "game/battle game/presentation", "game/battle game/screens",
      "game/battle game/session",    "game/battle game/weapons",      "game/data game/meta",
      "game/input game/player",      "game/input game/weapons",       "game/lobby game/screens",
      "game/meta game/player",       "game/meta game/services",       "game/meta game/session",
      "game/meta game/startup",      "game/meta game/weapons",        "game/player game/presentation",
      "game/player game/session",    "game/player game/weapons",      "game/presentation game/weapons",
      "game/session game/startup"};
  ExpectOnly(known, both, " now include each other");
}

std::string DocumentsBelow(std::initializer_list<const char*> folders) {
  std::string all;
  for (const char* folder : folders)
    for (const fs::path& file : fs::recursive_directory_iterator(folder))
      if (fs::is_regular_file(file)) all += *engine::ReadFile(file);
  return all;
}

std::string Code() {
  std::string all;
  for (const Source& source : Sources())
    if (!source.IsForTests()) all += source.text;
  return all;
}

// A component does nothing until a document or some code puts it on an object. The listed ones are there for templates
// that may need them.
TEST(Sources, PutEveryComponentSomewhere) {
  const std::string documents =
      DocumentsBelow({"content/resources", "content/packed", "content/catalogue", "content/make"});
  const std::string code = Code();
  static const std::regex registered("Registered<(\\w+)>");
  std::set<std::string> unused;
  for (const Source& source : Sources()) {
    if (*source.path.begin() != "game" || source.IsForTests()) continue;
    for (const std::string& name : source.All(registered)) {
      const engine::TypeInfo* type = engine::FindType(name);
      const bool isPut = documents.find(name) != documents.npos || code.find("Add<" + name + ">") != code.npos ||
                         code.find("EnsureComponent<" + name + ">") != code.npos;
      if (type && type->component && !isPut) unused.insert(name);
    }
  }
  ExpectOnly({"AimIKController", "ArsenalTreeBuilder", "BoneAnimationBlocker", "ContextButton", "CustomDropdown",
              "DestroyOnStart", "LobbyPlayerSpawner", "LowResShadowBaker", "NetworkInteractable",
              "NetworkInteractionController", "NpcCanvas", "QuitOnEscapeOrBack", "RtlInputFixer"},
             unused, " stands on no object: a template has to name it, or code to add it");
}

// A view that no code opens is never seen.
TEST(Sources, OpenEachView) {
  const engine::TestScene scene("[]", "build/content");
  const Source code{.text = Code()};
  static const std::regex opened("(?:Show|TryGetOrCreate|Init|Open)<(\\w+)>"), named("\"(\\w+)\"");
  std::set<std::string> closed;
  for (const char* folder : {"Gui/Screens", "Gui/Dialogs"})
    for (const Ref<GuiControllerBase>& view : engine::Resources::LoadAll<GuiControllerBase>(folder))
      closed.insert(engine::NameOf(*view));
  for (const std::regex& way : {opened, named})
    for (const std::string& name : code.All(way)) closed.erase(name);
  ExpectOnly({}, closed, " is opened by nothing");
}

// A call that is sent to an object's controller comes from other clients. If it may come only from the controller, it
// is always dropped.
TEST(Sources, LetOthersCallWhoControlsAnObject) {
  static const std::regex sent("Call<&(?:\\w+::)*(\\w+)>\\(\\s*To::Controller");
  const std::set<std::string> toController = Source{.text = Code()}.All(sent);
  for (const engine::CallKind& call : engine::CallKind::Answered())
    EXPECT_FALSE(call.from == engine::From::Controller && toController.contains(std::string(call.name)))
        << call.name << " is sent to the controller, but its ListCalls takes it only from the controller";
}

// "(int, text)": what a call or an event carries.
std::string KindsOf(const engine::NetValues& content) {
  constexpr const char* Kinds[] = {"nothing", "bool", "byte", "short", "int",   "float", "double", "text",
                                   "bytes",   "ints", "Vec3", "Quat",  "Vec3s", "Quats", "Actor"};
  static_assert(std::size(Kinds) == std::variant_size_v<engine::NetValue>);
  std::string kinds;
  for (const engine::NetValue& value : content)
    kinds += (kinds.empty() ? "" : ", ") + std::string(Kinds[value.index()]);
  return "(" + kinds + ")";
}

// All that clients tell each other: calls, events, and the statements of the sources that create objects for all
// clients or that write or read bytes and properties.
std::string TellsOthers() {
  static const std::regex bytes(
      "(?:[^;{}=\\s][^;{}=\\n]*)?(?:\\w\\.(?:Put\\(|Read\\(|Get<)|NetObject::Create\\()[^;]*"),
      member("\\n  (\\w[^;(\\n]*);"), states("\"observed\": [^\\]]*\\]"), space("\\s+");
  std::set<std::string> told;
  const auto tell = [&](const fs::path& file, const std::string& text, const std::regex& pattern) {
    std::string pieces;
    for (std::sregex_iterator piece(text.begin(), text.end(), pattern), end; piece != end; ++piece)
      pieces += "\n  " + std::regex_replace(piece->str(piece->size() - 1), space, " ");
    if (!pieces.empty()) told.insert(file.filename().string() + pieces);
  };
  for (const Source& source : Sources()) {
    const bool isOfClients = *source.path.begin() == "game" || Subsystem(source.path) == "engine/net";
    if (!isOfClients || source.IsForTests()) continue;
    const auto has = [&](const char* word) { return source.text.find(word) != source.text.npos; };
    if (has("ByteWriter") || has("ByteReader") || has("properties.Get<") || has("NetObject::Create("))
      tell(source.path, source.text, bytes);
    if (source.path.extension() == ".h" && has("Serialize(")) tell(source.path, source.text, member);
  }
  for (const char* folder : {"content/resources", "content/packed"})
    for (const fs::path& file : fs::recursive_directory_iterator(folder))
      if (file.extension() == ".prefab") tell(file, *engine::ReadFile(file), states);
  for (const engine::CallKind& call : engine::CallKind::Answered())
    told.insert("call " + std::string(call.name) + KindsOf(call.arguments) + " by " +
                std::string(engine::EnumName(call.from)));
  for (const auto& [code, event] : PhotonEventsManager::Known())
    told.insert("event " + std::to_string(code) + KindsOf(event.content));
  std::string all;
  for (const std::string& each : told) all += each + "\n";
  return all;
}

// Clients meet when their photonRoom is equal, and break each other's battle if one says what the other doesn't expect.
// So whoever changes what they say has to raise that number.
TEST(Sources, RaiseTheNumberWhenClientsTellEachOtherSomethingElse) {
  constexpr auto file = "tests/told.txt";
  const auto numberIn = [](const std::string& text) { return std::stoi(text.substr(text.find(' '))); };
  const std::string before = engine::ReadFile(file).value_or("photonRoom 0"),
                    now = "photonRoom " + PhotonRoom() + "\n" + TellsOthers();
  if (now != before && numberIn(now) <= numberIn(before)) {
    engine::ExpectSameStory(before, now);
    FAIL() << "Clients no longer tell each other the same, and must not meet those of before: photonRoom in "
              "content/resources/Config/config.json has to be above "
           << numberIn(before);
  }
  engine::ExpectStored(file, [&] { return now; }, [&](const std::string& old) { engine::ExpectSameStory(old, now); });
}

// content/lists/texts.json tells the content's build which texts there have to be, and what fills them.
TEST(Sources, AskForListedTexts) {
  static const std::regex asked("(?:TryGet\\(|[{ ]\\.(?:title|text|\\w+Text) = )\"(\\w+)\"(?! \\+)"),
      row("\"(\\w+)[ \"]");
  const std::set<std::string> listed = Source{.text = *engine::ReadFile("content/lists/texts.json")}.All(row);
  for (const std::string& key : Source{.text = Code()}.All(asked))
    EXPECT_TRUE(listed.contains(key)) << "code asks for the text " << key
                                      << ", so content/lists/texts.json has to name it";
}

// A push needs a server that sends it and code that hears it. Code may also ask for the last one, if it is kept.
TEST(Sources, SendAndHearEachPush) {
  const std::string code = Code();
  static const std::regex sent("[pP]ush(?:All)?\\([\\w.]+, \"(\\w+)\"");
  for (const std::string& name : Source{.text = code}.All(sent))
    EXPECT_TRUE(ServerHandlers::Handlers().contains(name)) << name << " is sent, but no Pushed in game/ takes it";
  static const std::regex pushed("\\n(?:static )?const Pushed(AndKept)?<(\\w+)> \\w+\\{\"(\\w+)\"");
  std::set<std::string> unsent;
  for (std::sregex_iterator push(code.begin(), code.end(), pushed), end; push != end; ++push) {
    const std::string record = push->str(2), name = push->str(3);
    const bool isHeard = push->length(1) || code.find("On<" + record + ">") != code.npos ||
                         code.find("On<game::" + record + ">") != code.npos;
    EXPECT_TRUE(isHeard) << "nobody listens to " << record;
    if (code.find("\"" + name + "\", ") == code.npos) unsent.insert(name);
  }
  ExpectOnly({"maintenance"}, unsent, " is sent by nothing in backend/");
}

// A function that registers services has to be called: by ServiceTables.h, or by another such function.
TEST(Sources, CallEachServiceInitializer) {
  const std::string code = Code();
  static const std::regex defined("\\nvoid (\\w+)\\(IIoC& ");
  std::set<std::string> uncalled;
  for (std::sregex_iterator found(code.begin(), code.end(), defined), end; found != end; ++found) {
    const std::string name = found->str(1);
    const auto isThere = [&](const char* use) { return code.find(name + use) != code.npos; };
    if (std::ranges::none_of(std::array{",", "}", "(ioc);", "(services);"}, isThere)) uncalled.insert(name);
  }
  ExpectOnly({}, uncalled, " is called by nothing, so its services aren't there");
}

// A service is made when it is first asked for: one that nobody asks for does nothing.
TEST(Sources, AskForEachService) {
  const Source code{.text = Code()};
  static const std::regex registered("\\.Register<(\\w+)"), asked("(?:getClass|LazyInjection)<(?:game::)?(\\w+)>"),
      needed(", (\\w+)(?=(?:, \\w+)*>\\(\\))");  // like IGuiManager in Register<IBots, Bots, IGuiManager>()
  std::set<std::string> unused = code.All(registered);
  for (const std::regex& use : {asked, needed})
    for (const std::string& name : code.All(use)) unused.erase(name);
  ExpectOnly({"IAssetsCatalogue"}, unused, " is asked for by nobody");
}

// A setting needs a control that changes it and code that reads it.
TEST(Sources, ShowAndReadEachSetting) {
  const Source screen{.text = DocumentsBelow({"content/resources/Gui/Screens/Settings"})}, code{.text = Code()};
  static const std::regex setting("SettingValue<[\\w:]+> (\\w+)\\{\"(\\w+)\""), control("setting=(\\w+)"),
      reading("(?:(?:Controls|Sound|Graphics|Common)\\(\\)|m_sound)\\.(\\w+)\\b(?!\\.SetValue)");
  const std::set<std::string> shown = screen.All(control), read = code.All(reading);
  std::set<std::string> hidden, unread, keys;
  for (std::sregex_iterator found(code.text.begin(), code.text.end(), setting), end; found != end; ++found) {
    EXPECT_TRUE(keys.insert(found->str(2)).second) << found->str(1) << " has the key of another setting";
    if (!shown.contains(found->str(2))) hidden.insert(found->str(1));
    if (!read.contains(found->str(1))) unread.insert(found->str(1));
  }
  ExpectOnly({"LayoutConfiguration", "Notifications", "Use60FPS"}, hidden, " has no control in NewSettingsScreen.ui");
  ExpectOnly({"Notifications"}, unread, " is read by nothing");
}

// The first value of each setting comes from the designers' asset.
TEST(Sources, LetDesignersSetWhatSettingsAreAtFirst) {
  static const std::regex first("&ClientSettingsPreset::(\\w+)");
  std::set<std::string> names = Source{.text = Code()}.All(first);
  for (const auto& member : engine::TypeOf<ClientSettingsPreset>().members) names.erase(std::string(member.name));
  ExpectOnly({}, names, " is missing in ClientSettingsPreset::Fields");
}

TEST(Readme, TellsOfEachMode) {
  const std::string readme = *engine::ReadFile("README.md");
  for (const GameModeType mode : BattleModes()) {
    const std::string name(engine::EnumName(mode));
    EXPECT_NE(readme.find('`' + name + '`'), readme.npos) << "README.md doesn't tell how " << name << " is won";
  }
}

}  // namespace
}  // namespace game
