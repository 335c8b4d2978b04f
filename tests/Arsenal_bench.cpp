// ./bench arsenal: how long an arsenal of 60 weapons takes to open, and what a frame costs while one scrolls through
// it. Draws with the preset "low" at 1280 x 720, then scrolls once more without drawing.
#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <vector>

#include "engine/assets/Json.h"
#include "engine/core/Files.h"
#include "engine/render/Window.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/WeaponArsenalScreen.h"
#include "game/lobby/LobbyScreen.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "tests/TestGame.h"

namespace {

using namespace game;
using Time = std::chrono::steady_clock;

constexpr int Tiers = 10, WeaponsOfTier = 6;

// The game's own weapons again and again, six of each tier.
std::filesystem::path ContentWith60Weapons(const std::filesystem::path& folder) {
  const std::filesystem::path content = folder / "content", config = content / "meta/cfg.json";
  std::filesystem::create_directory(content);
  std::filesystem::copy("build/content/meta", content / "meta");
  std::filesystem::create_directory_symlink(std::filesystem::absolute("build/content/remote"), content / "remote");
  Json tables = Json::parse(ReadFile(config).value());
  Json &weapons = tables["weapons"], &nodes = tables["weaponProgress"];
  std::erase_if(nodes.get_ref<Json::array_t&>(),
                [](const Json& node) { return node["weapon_id"] != 0 && node["id"] != 10 && node["id"] != 20; });
  const Json models = weapons, node = nodes.back();
  const auto idOf = [](int place) { return place < 2 ? 10 * (place + 1) : 1000 + place; };
  for (int i = 2; i < Tiers * WeaponsOfTier; ++i) {
    const int tier = i / WeaponsOfTier + 1, id = idOf(i), parent = tier > 1 ? idOf(i - WeaponsOfTier) : 0;
    weapons.push_back(models[std::size_t(i) % 12]);
    weapons.back().update({{"id", id}, {"tier", tier}});
    nodes.push_back(node);
    nodes.back().update({{"id", id}, {"weapon_id", id}, {"weapon_owner", id}, {"start_a", {parent}}});
    nodes.back().update({{"tier", tier}, {"level", tier}, {"position", tier}, {"position_y", i % WeaponsOfTier + 1}});
  }
  WriteFile(config, tables.dump());
  return content;
}

struct Stopwatch {
  Time::time_point start = Time::now();
  std::clock_t worked = std::clock();

  double Milliseconds() const { return std::chrono::duration<double, std::milli>(Time::now() - start).count(); }
  double OfAllCores() const { return 1000.0 * double(std::clock() - worked) / CLOCKS_PER_SEC; }
};

// Scrolls from the first column to the last.
void Scroll(const char* name, TestScene& scene, ScrollView& list) {
  constexpr int Frames = 240;
  std::vector<double> milliseconds;
  glFinish();  // waits until earlier frames are drawn
  const Stopwatch whole;
  for (int i = 0; i < Frames; ++i) {
    list.SetPosition({float(i) / Frames, list.Position().y});
    const Stopwatch frame;
    scene.Frames();
    glFinish();
    milliseconds.push_back(frame.Milliseconds());
  }
  const double ofAllCores = whole.OfAllCores() / Frames;
  std::ranges::sort(milliseconds);
  std::printf("%-16s %6.1f ms, slowest %6.1f; of all cores %6.1f\n", name, milliseconds[Frames / 2],
              milliseconds.back(), ofAllCores);
}

}  // namespace

int main() {
  const TemporaryFolder data;
  TestGame game;
  if (Window::Open(Output::Memory, 1280, 720) == Output::None) return 1;
  game.StartWithServers({.content = ContentWith60Weapons(data.Path()), .account = "regular"});
  if (!game.scene.RunUntil([] { return Scenes::Find<LobbyScreen>() != nullptr; })) {
    std::puts("no lobby");
    return 1;
  }
  CinderPipelineAsset::Current()->SetQuality(Resources::Load<CinderPipelineQualitySettings>("Pipeline/low"));
  game.scene.Run(1);

  glFinish();
  const Stopwatch opening;
  Scenes::Find<LobbyScreen>()->OpenArsenal();
  game.scene.Frames();
  glFinish();
  std::printf("%-16s %6.1f ms; of all cores %6.1f\n", "opens", opening.Milliseconds(), opening.OfAllCores());
  game.scene.Run(1);
  ScrollView& list = *Scenes::Find<WeaponArsenalScreen>()->Object().FindInChildren<ScrollView>();
  Scroll("scrolls", game.scene, list);
  Window::SetDrawing(false);
  Scroll("without pixels", game.scene, list);
}
