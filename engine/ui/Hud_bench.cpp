// A battle's HUD: 300 elements, 60 of them texts, some masked, some in groups.
#include <benchmark/benchmark.h>

#include "engine/testing/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiFrame.h"
#include "engine/ui/UiRect.h"

namespace engine {
namespace {

SceneObject& AddElement(SceneObject& parent, Vec2 size) {
  SceneObject& object = SceneObject::Create("Element", parent);
  object.Add<UiRect>().SetSizeDelta(size);
  return object;
}

std::vector<Text*> BuildHud(SceneObject& canvas) {
  std::vector<Text*> texts;
  for (int panel = 0; panel < 12; ++panel) {
    SceneObject& box = AddElement(canvas, {300, 400});
    RectOf(box)->SetAnchoredPosition({float(panel) * 60 - 300, float(panel) * 20 - 100});
    box.Add<Image>();
    if (panel % 4 == 0) box.Add<Mask>();
    if (panel % 2 == 0) box.Add<Column>().spacing = 4;
    for (int row = 0; row < 5; ++row) {
      SceneObject& line = AddElement(box, {280, 60});
      line.Add<Image>();
      for (int icon = 0; icon < 2; ++icon) AddElement(line, {40, 40}).Add<Image>();
      Text& text = AddElement(line, {200, 50}).Add<Text>();
      text.text = "Player " + std::to_string(panel * 5 + row);
      texts.push_back(&text);
    }
  }
  for (int i = 0; i < 48; ++i) AddElement(canvas, {30, 30}).Add<Image>();
  return texts;
}

// The argument tells how many of the 60 texts change in each frame.
void LaysOutAndDraws(benchmark::State& state) {
  TestScene scene;
  const std::vector<Text*> texts = BuildHud(scene.Add<Canvas>().Object());
  scene.Frames(2);
  int number = 0;
  for (auto _ : state) {
    for (std::int64_t i = 0; i < state.range(0); ++i) texts[std::size_t(i)]->text = std::to_string(++number);
    UiFrame::Current().Run();
  }
  double checksum = 0;
  for (const UiVertex& vertex : UiDrawings::Current().overlay.vertices)
    checksum += vertex.position.x + 2 * vertex.position.y;
  state.counters["vertices"] = double(UiDrawings::Current().overlay.vertices.size());
  state.counters["checksum"] = checksum;
}
BENCHMARK(LaysOutAndDraws)->ArgName("changedTexts")->Arg(0)->Arg(10)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
