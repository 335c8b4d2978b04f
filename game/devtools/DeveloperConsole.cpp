#include "game/devtools/DeveloperConsole.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/PlainText.h"
#include "engine/net/Room.h"
#include "engine/render/Window.h"
#include "game/devtools/Console.h"
#include "game/devtools/PresetFiles.h"
#include "game/devtools/TunedRecord.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/log/LogCapture.h"
#include "game/meta/weapons/IWeaponUpgrades.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/skin/Skeleton.h"
#include "game/rendering/IQualitySettingsManager.h"

namespace game {
namespace {

using Words = std::vector<std::string>;

Words Split(std::string_view command) {
  Words words = WordsIn(command);
  for (std::string& word : words) {
    for (std::size_t at; (at = word.find("//")) != std::string::npos;) word.replace(at, 2, " ");
  }
  return words;
}

// -1: the word is no number, so the command does nothing.
int Number(std::string_view word) { return ReadNumber<int>(word).value_or(-1); }

std::vector<Ref<Component>> AllComponents(std::string_view type) {
  auto components = Scenes::FindAll<Component>(Which::All);
  std::erase_if(components, [type](const auto& component) { return NameOf(*component) != type; });
  return components;
}

void PrintObjects(const Words& words) {
  std::string names;
  for (SceneObject* root : Scenes::Roots()) {
    for (const Ref<SceneObject>& object : BranchOf(*root, Which::All))
      if (words.size() < 3 || object->tag == words[2]) names += object->name + "\n";
  }
  CinderLog::Log("{0}", names);
}

// How far the player is with each weapon and upgrade.
void PrintProgress(const Words&) {
  for (const WeaponProgressNode* node : Upgrades().Tree().AllNodes()) node->Log();
}

void SetResolution(const Words& words) {
  const int width = Number(words[1]), height = Number(words[2]);
  if (width > 0 && height > 0) Window::Resize(width, height);
}

void EditComponents(const Words& words) {
  int count = 0;
  for (const Ref<Component>& component : AllComponents(words[2])) {
    if (!TunedRecord(*component).Set(words[3], words[4])) break;  // the others would only fail with the same error
    ++count;
  }
  CinderLog::Log("Editing {0} components", count);
}

void CallFunction(const Words& words) {
  const Ref<SceneObject> object = Scenes::FindNamed(words[1]);
  if (!object) return CinderLog::Log("Object with name {0} not found", words[1]);
  object->Call(words[2], words.size() > 3 ? Value(words[3]) : Value());
}

void SetQuality(const Words& words) {
  const auto quality = FindController<IQualitySettingsManager>();
  const int level = Number(words[1]);
  if (!quality || level < 0 || level >= static_cast<int>(quality->Settings().size())) return;
  quality->ActivatePreset(quality->Settings()[static_cast<std::size_t>(level)].qualityName, false);
}

void SetFrameRate(const Words& words) {
  if (const int rate = Number(words[1]); rate > 0) Clock::SetTargetRate(rate);
}

void SetHealth(const Words& words) {
  const auto me = FindController<IGamePlayerController>();
  const int health = Number(words[1]), armor = Number(words[2]);
  if (me && health >= 0 && armor >= 0) me->SetHealthAndArmor(health, armor);
}

void JoinRoom(const Words& words) {
  if (!Room::Current().JoinOrCreate(words[1], {.visible = false}))
    CinderLog::LogWarning("{0} can't be joined out of another room", words[1]);
}

void DisableComponents(const Words& words) {
  const std::vector<Ref<Component>> components = AllComponents(words[2]);
  for (const Ref<Component>& component : components) component->Enable(false);
  CinderLog::Log("Disable {0} components", static_cast<int>(components.size()));
}

void Deactivate(Ref<SceneObject> object, std::string_view name) {
  if (!object) return CinderLog::Log("Object with name {0} not found", name);
  object->SetActive(false);
}

void WithPreset(const std::string& path, const std::function<void(SerializableContainer&)>& act) {
  const auto preset = Resources::Load<SerializableContainer>(path);
  preset ? act(*preset) : CinderLog::LogError("There is no preset {0}", path);
}

void SavePreset(const Words& words) {
  WithPreset(words[1], [](SerializableContainer& preset) { CinderLog::Log("Saved as {0}", SaveAsJson(preset)); });
}

void LoadPreset(const Words& words) {
  WithPreset(words[1], [&](SerializableContainer& preset) { LoadFromJson(preset, words[2]); });
}

// Sets the least serious type of message that the log files keep.
void SetLogFilter(const Words& words) {
  if (const auto least = EnumValue<LogType>(words[1], /*anyCase=*/true)) LogCapture::SetLogFilter(*least);
}

struct Row {
  std::string_view name;       // one word or two
  std::string_view arguments;  // an example of all that the command needs; a test runs it in a battle
  void (*run)(const Words&);
};
constexpr Row Rows[] = {
    {"clear", "", [](const Words&) { Console::Instance()->Clear(); }},
    {"print objects", "", PrintObjects},
    {"print objectsbytag", "MainCamera", PrintObjects},
    {"print progress", "", PrintProgress},
    {"print listeners", "PlayerCreated", [](const Words& words) { Broadcaster::PrintListenersFor(words[2]); }},
    {"resolution", "1280 720", SetResolution},
    {"edit component", "Camera fieldOfView 50", EditComponents},
    {"save", "Data/PlayerContainer", SavePreset},
    {"load", "Data/PlayerContainer PlayerContainer.json", LoadPreset},
    {"callfunction", "WeaponAtlas CreateAtlas", CallFunction},
    {"quality", "0", SetQuality},
    {"fps", "30", SetFrameRate},
    {"health", "500 0", SetHealth},
    {"disable component", "AudioSource", DisableComponents},
    {"disable scripts", "Light", DisableComponents},
    {"disable gameobjectbytag", "MainCamera",
     [](const Words& words) { Deactivate(Scenes::FindTagged(words[2]), words[2]); }},
    {"disable gameobjectbyname", "Sky", [](const Words& words) { Deactivate(Scenes::FindNamed(words[2]), words[2]); }},
    {"join", "Elsewhere", JoinRoom},
    {"logfilter", "Warning", SetLogFilter},
};

}  // namespace

std::vector<std::string> DeveloperConsole::Examples() {
  std::vector<std::string> examples;
  for (const Row& row : Rows) examples.push_back(Format("{0} {1}", row.name, row.arguments));
  return examples;
}

void DeveloperConsole::Command(std::string_view command) {
  const Words words = Split(command);
  if (words.empty()) return;
  CinderLog::Log("{0}", command);
  const auto isMeant = [&](const Row& row) { return Split(row.name)[0] == words[0]; };
  if (std::ranges::none_of(Rows, isMeant)) {
    for (const std::string& example : Examples()) CinderLog::Log("{0}", example);
    return CinderLog::LogError("Command to found");
  }
  const std::string two = words.size() > 1 ? words[0] + " " + words[1] : "";
  const auto row =
      std::ranges::find_if(Rows, [&](const Row& each) { return each.name == words[0] || each.name == two; });
  if (row == std::end(Rows) && words.size() > 1) {
    return CinderLog::LogError("Can't find correct argument for {0}", words[0]);
  }
  if (row == std::end(Rows) || words.size() < Split(row->name).size() + Split(row->arguments).size()) {
    return CinderLog::LogError("Wrong syntax");
  }
  row->run(words);
}

}  // namespace game
