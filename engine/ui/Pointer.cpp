#include "engine/ui/Pointer.h"

#include <map>
#include <ranges>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/core/Guard.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/drawing/DrawingBuilder.h"

namespace engine {
namespace {

const Registered<PointerModule> registeredModule;

// What is known of a pointer: the event that its receivers see, and more.
struct Track {
  PointerEvent event;
  std::vector<Ref<SceneObject>> entered;  // the object that was hit, and all above it
  Ref<SceneObject> clicker;               // gets the click if it is still there at the release
  bool isDown = false;
};

struct Pointers {
  std::map<int, Track> tracks;
  Ref<SceneObject> selected;

  Pointers() {
    Input::Current();  // adds its own listener to the Input phase, which must be called before Run
    Engine::Current().At(Phase::Input) += {this, &Pointers::Run};
  }
  void Run() { PointerModule::Current().Process(); }

  static Pointers& Current() {
    static Global<Pointers> pointers;
    return *pointers;
  }
};

Track& TrackOf(const PointerEvent& pointer) { return Pointers::Current().tracks.at(pointer.id); }

template <class Receiver, class... Args> void Tell(Ref<SceneObject> object, std::string_view name,
                                                   void (Receiver::*method)(Args...),
                                                   std::type_identity_t<Args>... args) {
  if (!object) return;
  for (const Ref<Component>& component : object->FindAll<Component>()) {
    if (!component || !component->IsActiveAndEnabled()) continue;
    if (auto* receiver = dynamic_cast<Receiver*>(component.Get())) {
      Guarded(*component, name, [&] { (receiver->*method)(args...); });
    }
  }
}

// Keys act as a wheel, too, on whatever the mouse points at.
float ScrolledByKeys(const Input& input) {
  constexpr float Pace = 15, Page = 8, All = 1e6f;  // wheel steps: a second of Up or Down, a page key, Home or End
  float up = 0;
  if (input.Held(KeyCode::Up)) up += Pace * Clock::RealFrameTime();
  if (input.Held(KeyCode::Down)) up -= Pace * Clock::RealFrameTime();
  if (input.WentDown(KeyCode::PageUp)) up += Page;
  if (input.WentDown(KeyCode::PageDown)) up -= Page;
  if (input.WentDown(KeyCode::Home)) up += All;
  if (input.WentDown(KeyCode::End)) up -= All;
  return up;
}

}  // namespace

PointerModule& PointerModule::Current() {
  static Global<PointerModule> standard;  // used while no object has an enabled module
  Pointers::Current();
  const Ref<PointerModule> own = LastEnabled::Current();
  return own ? *own : *standard;
}

void PointerModule::OnEnable() {
  Pointers::Current();  // listens to the Input phase from now on
  LastEnabled::OnEnable();
}

PointerEvent& PointerModule::Pointer(int id) {
  PointerEvent& event = Pointers::Current().tracks[id].event;
  event.id = id;
  return event;
}

UiHit PointerModule::Choose(int, const std::vector<UiHit>& hits) const { return hits.empty() ? UiHit{} : hits[0]; }

bool PointerModule::IsOverUi(int id) { return bool(Pointer(id).hit.canvas); }

std::vector<UiHit> PointerModule::HitsAt(Vec2 screenPoint) const {
  std::vector<UiHit> hits;
  for (const TouchArea& area : std::views::reverse(DrawingBuilder::Current().TouchAreas())) {
    if (!area.graphic || !area.graphic->IsActiveAndEnabled() || !area.Contains(screenPoint)) continue;
    hits.push_back({area.graphic->Object(), area.canvas});
  }
  SceneTouches::AddHits(screenPoint, hits);
  return hits;
}

void PointerModule::PressAgain(int id) {
  PointerEvent& pointer = Pointer(id);
  Release(pointer, /*isCanceled=*/true);
  Press(pointer);
}

void PointerModule::Process() {
  const std::span<const Touch> now = Input::Current().Touches();
  const std::vector<Touch> touches(now.begin(), now.end());
  for (const Touch& touch : touches) {
    Update(Pointer(touch.finger), touch.position,
           {.goesDown = touch.phase == TouchPhase::Began,
            .goesUp = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled,
            .isCanceled = touch.phase == TouchPhase::Canceled});
  }
  ProcessMouse(!touches.empty());
}

void PointerModule::ProcessMouse(bool isSilent) {
  const Input& input = Input::Current();
  for (MouseButton button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle}) {
    PointerEvent& pointer = Pointer(-1 - int(button));
    pointer.scroll = input.MouseScroll() + Vec2(0, ScrolledByKeys(input));
    if (input.cursorLocked) {
      PointAtNothing(pointer);
      continue;
    }
    // Only the left button presses. While fingers touch the screen, it doesn't either: the system also reports a finger
    // as the left button, and the finger has pressed already.
    if (isSilent || button != MouseButton::Left) {
      pointer.position = input.MousePosition();
      pointer.hit = Choose(pointer.id, HitsAt(pointer.position));
      continue;
    }
    const bool goesDown = input.WentDown(button), isDown = TrackOf(pointer).isDown || goesDown;
    Update(pointer, input.MousePosition(), {.goesDown = goesDown, .goesUp = isDown && !input.Held(button)});
    if (pointer.scroll != Vec2(0)) {
      Tell(NearestWith<PointerScroll>(pointer.hit.object), "OnPointerScroll", &PointerScroll::OnPointerScroll, pointer);
    }
  }
}

// While the window holds the cursor, the mouse turns a view and points at nothing.
void PointerModule::PointAtNothing(PointerEvent& pointer) {
  pointer.position = Input::Current().MousePosition();
  pointer.hit = {};
  if (TrackOf(pointer).isDown) Release(pointer, /*isCanceled=*/true);
  Hover(pointer, nullptr);
}

void PointerModule::Update(PointerEvent& pointer, Vec2 position, Change change) {
  pointer.delta = change.goesDown ? Vec2(0) : position - pointer.position;
  pointer.position = position;
  pointer.hit = Choose(pointer.id, HitsAt(position));
  Hover(pointer, pointer.hit.object);
  if (change.goesDown) Press(pointer);
  if (TrackOf(pointer).isDown) Drag(pointer);
  if (change.goesUp) Release(pointer, change.isCanceled);
}

void PointerModule::Hover(PointerEvent& pointer, Ref<SceneObject> over) {
  std::vector<Ref<SceneObject>> now;
  for (; over; over = over->Parent()) now.push_back(over);
  for (const Ref<SceneObject>& object : std::exchange(TrackOf(pointer).entered, now)) {
    if (std::ranges::find(now, object) != now.end()) continue;
    Tell(object, "OnPointerExit", &PointerExit::OnPointerExit, pointer);
  }
}

void PointerModule::Press(PointerEvent& pointer) {
  Track& track = TrackOf(pointer);
  const Ref<SceneObject> on = pointer.hit.object;
  track.isDown = true;
  track.clicker = NearestWith<PointerClick>(on);
  pointer.pressPosition = pointer.position;
  pointer.dragging = false;
  pointer.pressed = NearestWith<PointerDown>(on);
  pointer.dragged = NearestWith<PointerDrag>(on);
  if (!pointer.pressed) pointer.pressed = track.clicker;
  Select(NearestWith<PointerDeselect>(on));
  Tell(pointer.pressed, "OnPointerDown", &PointerDown::OnPointerDown, pointer);
  Tell(pointer.dragged, "OnPotentialDrag", &PointerPotentialDrag::OnPotentialDrag, pointer);
}

void PointerModule::Drag(PointerEvent& pointer) {
  if (!pointer.dragged) return;
  if (!pointer.dragging) {
    if (glm::distance(pointer.position, pointer.pressPosition) < Device::Current().dpi / 16) return;
    pointer.dragging = true;
    Tell(pointer.dragged, "OnBeginDrag", &PointerBeginDrag::OnBeginDrag, pointer);
    if (pointer.dragged != pointer.pressed) {  // a list takes the drag from the button that was pressed
      TrackOf(pointer).clicker = nullptr;
      Tell(std::exchange(pointer.pressed, nullptr), "OnPointerUp", &PointerUp::OnPointerUp, pointer);
    }
  }
  if (pointer.delta != Vec2(0)) Tell(pointer.dragged, "OnDrag", &PointerDrag::OnDrag, pointer);
}

void PointerModule::Release(PointerEvent& pointer, bool isCanceled) {
  Track& track = TrackOf(pointer);
  track.isDown = false;
  const Ref<SceneObject> clicker = std::exchange(track.clicker, nullptr);
  Tell(pointer.pressed, "OnPointerUp", &PointerUp::OnPointerUp, pointer);
  const bool isOnClicker = clicker && NearestWith<PointerClick>(pointer.hit.object) == clicker;
  if (isOnClicker && !isCanceled && !IsBlocked(*clicker)) {
    Tell(clicker, "OnPointerClick", &PointerClick::OnPointerClick, pointer);
  }
  if (pointer.dragging) Tell(pointer.dragged, "OnEndDrag", &PointerEndDrag::OnEndDrag, pointer);
  pointer.pressed = pointer.dragged = nullptr;
  pointer.dragging = false;
  if (pointer.id >= 0) Hover(pointer, nullptr);
}

bool IsResting(double movedAt) {
  constexpr double Seconds = 0.05, Frames = 1.5;
  return Clock::RealNow() - movedAt > std::max(Seconds, Frames * Clock::RealFrameTime());
}

bool IsDragged(const SceneObject& object) {
  return std::ranges::any_of(Pointers::Current().tracks | std::views::values, [&](const Track& track) {
    return track.event.dragging && track.event.dragged.Get() == &object;
  });
}

Ref<SceneObject> SelectedObject() { return Pointers::Current().selected; }

void Select(Ref<SceneObject> object) {
  const Ref<SceneObject> before = std::exchange(Pointers::Current().selected, object);
  if (before != object) Tell(before, "OnDeselected", &PointerDeselect::OnDeselected);
}

}  // namespace engine
