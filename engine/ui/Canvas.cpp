#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Device.h"
#include "engine/ui/UiFrame.h"
#include "engine/ui/UiRect.h"

namespace engine {
namespace {

const Registered<Canvas> registeredCanvas;
const Registered<CanvasScaler> registeredScaler;
const Registered<CanvasGroup> registeredGroup;

Vec2 ScreenSize() { return Vec2(Device::Current().screenWidth, Device::Current().screenHeight); }

}  // namespace

void Canvas::OnCreate() {
  if (!RectOf(Object())) Object().Add<UiRect>();
  UiFrame::Current().Add(*this);
  if (&RootCanvas() == this) FitScreen();
}

Canvas& Canvas::RootCanvas() const {
  const Canvas* root = this;
  for (Ref<SceneObject> above = Object().Parent(); above; above = above->Parent()) {
    if (Ref<Canvas> canvas = above->Find<Canvas>()) root = canvas.Get();
  }
  return const_cast<Canvas&>(*root);
}

Rect Canvas::PixelRect() const {
  const Canvas& root = RootCanvas();
  if (root.mode == Mode::Overlay) return {{0, 0}, ScreenSize()};
  return RectOf(root.Object())->Area();
}

void Canvas::FitScreen() {
  if (mode == Mode::World) return;
  UiRect& rect = *RectOf(Object());
  const Vec2 screen = ScreenSize();
  const Ref<CanvasScaler> scaler = Object().Find<CanvasScaler>();
  const float scale = scaler ? scaler->Scale(screen) : 1;
  if (Object().LocalScale() != Vec3(scale)) Object().SetLocalScale(Vec3(scale));
  rect.SetSize(screen / scale);
  const Vec3 middle(rect.Pivot() * screen, 0);
  if (Object().Position() != middle) Object().SetPosition(middle);
  constexpr Quat Upright(1, 0, 0, 0);  // a canvas that is a camera's child doesn't turn with it
  if (Object().Rotation() != Upright) Object().SetRotation(Upright);
}

void Canvas::LayoutNow() { UiFrame::Current().Layout(); }

float CanvasScaler::Scale(Vec2 screen) const {
  if (mode == Mode::ConstantSize || !(referenceResolution.x > 0 && referenceResolution.y > 0)) return 1;
  // The least size of the canvas, as shares of the reference resolution: its width on a 4:3 screen, and its height on a
  // 20:9 one. On screens that are still narrower or wider, everything is drawn smaller instead.
  constexpr Vec2 Least{0.866f, 0.89f};
  const Vec2 ratio = screen / referenceResolution, most = ratio / Least;
  return std::min({std::pow(ratio.x, 1 - match) * std::pow(ratio.y, match), most.x, most.y});
}

void CanvasGroup::SetAlpha(float alpha) { m_alpha = alpha > 0 ? std::min(alpha, 1.0f) : 0; }

bool IsBlocked(const SceneObject& object, bool (*counts)(const CanvasGroup&)) {
  for (const SceneObject* at = &object; at; at = at->Parent().Get()) {
    const Ref<CanvasGroup> group = at->Find<CanvasGroup>();
    if (group && group->IsEnabled() && !group->interactable && (!counts || counts(*group))) return true;
  }
  return false;
}

}  // namespace engine
