/*
 * Measures how long it takes to make a tree of sixty objects, once as a copy of a loaded prefab
 * and once from its JSON text. Machine writes the text for both. The clock stops while each new
 * tree is summed and destroyed, and the mean sum is reported so that both ways can be seen to
 * build the same values.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/assets/documents/DocumentBuilder.h"
#include "engine/core/Branch.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

struct Spread {
  float step = 0.5f, maximum = 4;
};

struct Part : Component {
  std::string title;
  int number = 0;
  Spread spread;
  Ref<SceneObject> top;
  static void Fields(auto&& field) { field(Names<&Part::title, &Part::number, &Part::spread, &Part::top>); }
};
const Registered<Part> part;

struct Joint : Component {
  std::vector<float> angles;
  Ref<Part> next;
  static void Fields(auto&& field) { field(Names<&Joint::angles, &Joint::next>); }
};
const Registered<Joint> joint;

// 60 objects in six limbs, each with two components that refer to each other.
std::string Machine() {
  // Every object opens its list of children and the next one goes inside, so a limb is a chain ten
  // deep. `closing` gathers one "]}" per object and ends the chain afterwards.
  std::string text = R"({"children": [)";
  for (int limb = 0; limb < 6; ++limb) {
    text += limb ? "," : "";
    std::string closing;
    for (int i = 0; i < 10; ++i) {
      text += R"({"name": "Part)" + std::to_string(i) + R"(", "position": [0, 1, 0], "components": {
        "Part": {"title": "a part of it", "number": )" +
              std::to_string(i) + R"(, "spread": {"step": 0.25}, "top": "."},
        "Joint": {"angles": [1, 2, 3], "next": "Part0"}}, "children": [)";
      closing += "]}";
    }
    text += closing;
  }
  return text + "]}";
}

double Sum(SceneObject& machine) {
  double sum = 0;
  for (const Ref<Part>& found : machine.FindAllInChildren<Part>(Which::All)) sum += found->number + found->spread.step;
  return sum;
}

void CopyOfSixtyObjects(benchmark::State& state) {
  TestScene::Put("Machine.prefab", Machine());
  TestScene scene;
  const Ref<SceneObject> machine = Resources::Load<SceneObject>("Machine");
  double sum = 0;
  for (auto _ : state) {
    SceneObject& copy = SceneObject::Copy(*machine);
    state.PauseTiming();
    sum += Sum(copy);
    copy.DestroyNow();
    scene.Frames();
    state.ResumeTiming();
  }
  state.counters["checksum"] = sum / static_cast<double>(state.iterations());
}
BENCHMARK(CopyOfSixtyObjects);

void SixtyObjectsFromText(benchmark::State& state) {
  const TestScene scene;
  const std::string text = Machine();
  double sum = 0;
  for (auto _ : state) {
    DocumentBuilder builder("Machine");
    SceneObject& machine = builder.Build(*ParseJson(text), "Machine");
    // Links are resolved after the whole tree is built, since a link may name an object that comes
    // later. This and the parsing are part of the measured time.
    builder.ResolveLinks();
    state.PauseTiming();
    sum += Sum(machine);
    Branch::Discard(machine);
    state.ResumeTiming();
  }
  state.counters["checksum"] = sum / static_cast<double>(state.iterations());
}
BENCHMARK(SixtyObjectsFromText);

}  // namespace
}  // namespace engine
