#include "engine/ui/UiFrame.h"

#include <utility>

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

void KeepUp(const SceneObject& object) {
  if (!object.IsActive()) return;
  if (const UiRect* rect = RectOf(object)) {
    const std::vector<UiUpkeep*> all = rect->Parts().upkeep;  // what they raise may change the parts, or end them
    for (UiUpkeep* one : all) {
      const Ref<Component> component = dynamic_cast<Component*>(one);
      if (component) Guarded(*component, "KeepUp", [&] { one->KeepUp(); });
    }
  }
  const std::vector<SceneObject*>& children = object.Children();
  for (std::size_t i = 0; i < children.size(); ++i) KeepUp(*children[i]);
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

std::vector<Canvas*> UiFrame::Canvases() {
  std::erase_if(m_canvases, [](const Ref<Canvas>& canvas) { return !canvas; });
  std::vector<Canvas*> active;
  for (const Ref<Canvas>& canvas : m_canvases) {
    if (canvas->Object().IsActive()) active.push_back(canvas.Get());
  }
  return active;
}

void UiFrame::Layout() {
  for (Canvas* canvas : Canvases()) {
    if (&canvas->RootCanvas() != canvas) continue;
    canvas->FitScreen();
    engine::LayoutNow(*RectOf(canvas->Object()));
  }
}

void UiFrame::Run() {
  Layout();
  const std::vector<Delegate<>> listeners = std::exchange(afterLayout, {});
  for (const Delegate<>& listener : listeners) listener();
  if (!listeners.empty()) Layout();
  for (Canvas* canvas : Canvases()) {
    if (&canvas->RootCanvas() == canvas) KeepUp(canvas->Object());
  }
  DrawingBuilder::Current().Build(Canvases());
}

}  // namespace engine
