#include <cmath>
#include <utility>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/foundation/ControllersManager.h"
#include "game/hud/weapons/WeaponSlotCollection.h"
#include "game/input/IInputController.h"

namespace game {
namespace {

// A small stick below a thumb.
class CircleJoystick final : public Component, public PointerDown, public PointerDrag, public PointerUp {
 public:
  Event<> Touched, Released;
  Event<Vec2> Moved;  // where the stick is, in units of a screen that is 1280 wide; at most 50 from its middle

  void OnPointerDown(PointerEvent& pointer) override {
    m_finger = pointer.position;
    m_way = Vec2(0);
    Touched.Raise();
  }
  void OnDrag(PointerEvent& pointer) override {
    constexpr float ReferenceWidth = 1280, Reach = 50;
    const float scale = ReferenceWidth / static_cast<float>(Device::Current().screenWidth);
    const Vec2 step = pointer.position - std::exchange(m_finger, pointer.position);
    // Added up step by step, so that the stick turns back as soon as the finger does, however far away that is.
    m_way = Vec2(ClampLength(Vec3(m_way + step * scale, 0), Reach));
    m_knob->SetLocalPosition(Vec3(m_way / 2.0f, 0));
    Moved.Raise(m_way);
  }
  void OnPointerUp(PointerEvent&) override {
    m_knob->SetLocalPosition(Vec3(0));
    Released.Raise();
  }
  static void Fields(auto&& field) { field(Names<&CircleJoystick::m_knob>); }

 private:
  Ref<SceneObject> m_knob;
  Vec2 m_finger{0}, m_way{0};
};
const Registered<CircleJoystick> registeredStick;

// The guns around a CircleJoystick, visible while that is touched.
class CircleSelectorView final : public Component {
 public:
  Event<WeaponBaseUIView&> Selected;

  void Show(bool shown) { m_canvasGroup->SetAlpha(shown ? 1 : 0); }
  // The first sector is on the right, the others follow anticlockwise.
  void SelectSector(Vec2 way) {
    if (glm::length(way) < m_minMagnitudeThreshold) return;
    const float width = 360 / static_cast<float>(m_sectors.size());
    const float angle = glm::degrees(std::atan2(way.y, way.x)) + width / 2 + 360;
    const auto index = static_cast<std::size_t>(angle / width) % m_sectors.size();
    m_circleSector->Object().SetLocalRotation(FromEuler({0, 0, width * static_cast<float>(index)}));
    Selected.Raise(*m_sectors[index]);
  }
  static void Fields(auto&& field) {
    using T = CircleSelectorView;
    field(Names<&T::m_canvasGroup, &T::m_circleSector, &T::m_sectors, &T::m_minMagnitudeThreshold>);
  }

 private:
  Ref<CanvasGroup> m_canvasGroup;
  Ref<Image> m_circleSector;
  std::vector<Ref<WeaponBaseUIView>> m_sectors;
  float m_minMagnitudeThreshold = 30;  // in the units of CircleJoystick::Moved
};
const Registered<CircleSelectorView> registeredRing;

// The player pulls the stick towards a gun and lets go. A tap takes the gun that was last chosen with the stick. The
// view doesn't turn while a finger is on the stick.
class CircleSelectorController final : public WeaponSlotCollection {
 public:
  void OnCreate() override {
    m_joystick->Touched += {this, [this] { Choose(true); }};
    m_joystick->Moved += {m_selectorView.Get(), &CircleSelectorView::SelectSector};
    m_joystick->Released += By(this, [this] {
      Choose(false);
      if (m_selectedView) m_selectedView->ActivateWeapon();
    });
    m_selectorView->Selected += {this, [this](WeaponBaseUIView& view) { m_selectedView = view; }};
  }
  void OnDisable() override { Choose(false); }

  static void Fields(auto&& field) {
    WeaponSlotCollection::Fields(field);
    field(Names<&CircleSelectorController::m_joystick, &CircleSelectorController::m_selectorView>);
  }

 private:
  void Choose(bool chooses) {
    m_selectorView->Show(chooses);
    const auto input = FindController<IInputController>();
    if (input) input->SetLookBlocker(LookBlocker::WeaponSlection, chooses);
  }

  Ref<CircleJoystick> m_joystick;
  Ref<CircleSelectorView> m_selectorView;
  Ref<WeaponBaseUIView> m_selectedView;
};
const Registered<CircleSelectorController> registered;

}  // namespace
}  // namespace game
