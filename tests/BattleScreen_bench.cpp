// ./bench hud: what the widgets of the battle's screen cost while nothing changes. Prints how long a frame takes, and
// how often it allocates memory, first without that screen (hud:0), then with it (hud:1). Nothing is drawn.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/BattleScreen.h"
#include "tests/TestBattle.h"

namespace {
std::size_t allocations = 0;
}
void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace game {
namespace {

struct Hud {
  Hud() {
    SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas"));
    SceneObject::Create("Controls").Add("UIControlsController");
    Broadcaster::Raise(PlayerCreated{*battle.me});
    screen = Gui().TryGet<BattleScreen>();
    screen->ScreenCanvas()->Enable(true);
    battle.scene.Frames(60);
  }
  TestBattle battle{
      R"("PlayerAbilityController": {}, "PlayerWeaponController": {}, "TargetFinderController": {}, "SupportAimController": {"settings": "Data/SupportAimSettingsContainer"}, "AutoAimIndicatorController": {})"};
  Ref<BattleScreen> screen;
};

void Frames(benchmark::State& state) {
  Hud hud;
  hud.screen->Object().SetActive(state.range(0) != 0);
  hud.battle.scene.Frames(10);
  const std::size_t before = allocations;
  for (auto _ : state) hud.battle.scene.Frames();
  state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(Frames)->ArgName("hud")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
