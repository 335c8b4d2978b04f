#include "engine/ui/UiFrame.h"

#include "engine/core/Engine.h"
#include "engine/core/Guard.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/UiUpkeep.h"
#include "engine/ui/drawing/DrawingBuilder.h"

namespace engine {
namespace {

// Calls every UiUpkeep of the object. Each may add or remove components, or end the object: so the list is read anew
// before each call.
void KeepUp(Ref<UiRect> rect) {
  for (std::size_t i = 0; rect && rect->Object().IsActive() && i < rect->Parts().upkeep.size(); ++i) {
    UiUpkeep* const one = rect->Parts().upkeep[i];
    const Ref<Component> component = dynamic_cast<Component*>(one);
    if (component) Guarded(*component, "KeepUp", [&] { one->KeepUp(); });
  }
}

std::vector<Ref<UiRect>> FindKeeping(const SceneObject& top) {
  std::vector<Ref<UiRect>> keeping;
  for (const Ref<UiRect>& rect : top.FindAllInChildren<UiRect>()) {
    if (!rect->Parts().upkeep.empty()) keeping.push_back(rect);
  }
  return keeping;
}

}  // namespace

UiFrame& UiFrame::Current() {
  static Global<UiFrame> frame;
  return *frame;
}

UiFrame::UiFrame() {
  PointerModule::Current();  // listens to the Input phase from now on
  Engine::Current().At(Phase::Layout) += {this, &UiFrame::Run};
}

void UiFrame::Add(Canvas& canvas) { m_canvases.push_back(canvas); }

// Goes by index, since the action may create or end canvases.
template <class Do> void UiFrame::ForEachRoot(Do&& action) {
  for (std::size_t i = 0; i < m_canvases.size(); ++i) {
    Canvas* canvas = m_canvases[i].Get();
    if (canvas && canvas->Object().IsActive() && &canvas->RootCanvas() == canvas) action(*canvas);
  }
}

void UiFrame::Layout() {
  ForEachRoot([](Canvas& canvas) {
    canvas.FitScreen();
    const std::uint64_t version = canvas.Object().BranchVersion();
    if (version != canvas.m_knownVersion) {
      canvas.m_knownVersion = version;
      canvas.m_placing = FindPlacing(canvas.Object());
      canvas.m_keeping = FindKeeping(canvas.Object());
      canvas.m_canvases = canvas.Object().FindAllInChildren<Canvas>();
    }
    Place(canvas.m_placing);
  });
}

void UiFrame::Run() {
  Layout();
  std::vector<Ref<Canvas>> all;
  ForEachRoot([&all](Canvas& canvas) {
    for (std::size_t i = 0; i < canvas.m_keeping.size(); ++i) KeepUp(canvas.m_keeping[i]);
    all.insert(all.end(), canvas.m_canvases.begin(), canvas.m_canvases.end());
  });
  for (auto* canvases : {&m_canvases, &all}) std::erase(*canvases, nullptr);
  DrawingBuilder::Current().Build(all);
}

}  // namespace engine
