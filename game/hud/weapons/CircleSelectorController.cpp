#include <cmath>

#include "engine/core/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "game/foundation/ControllersManager.h"
#include "game/hud/weapons/WeaponUIView.h"
#include "game/input/IInputController.h"
#include "game/input/UIButtonController.h"

namespace game {
namespace {

// One lands on it, pulls towards a gun and lifts. The view stands still meanwhile.
class CircleSelectorController final : public Component, public PointerDown, public PointerDrag, public PointerUp {
 public:
  void OnPointerDown(PointerEvent& pointer) override {
    m_start = pointer.position;
    m_selected = nullptr;
    ShowRing(true);
  }
  void OnDrag(PointerEvent& pointer) override {
    constexpr float ReferenceWidth = 1280, Reach = 50;  // units of a screen that is so wide
    Vec2 way = (pointer.position - m_start) * (ReferenceWidth / static_cast<float>(Device::Current().screenWidth));
    if (const float length = glm::length(way); length > Reach) way *= Reach / length;
    m_knob->SetLocalPosition(Vec3(way / 2.0f, 0));
    if (glm::length(way) >= m_minMagnitudeThreshold) SelectSector(way);
  }
  void OnPointerUp(PointerEvent&) override {
    ShowRing(false);
    if (m_selected) m_selected->ActivateWeapon();
  }
  void OnDisable() override { ShowRing(false); }

  static void Fields(auto&& field) {
    using T = CircleSelectorController;
    field(Names<&T::m_knob, &T::m_ring, &T::m_circleSector, &T::m_sectors, &T::m_minMagnitudeThreshold>);
  }

 private:
  // The first sector is to the right, the others follow against the clock.
  void SelectSector(Vec2 way) {
    const float width = 360 / static_cast<float>(m_sectors.size());
    const float angle = glm::degrees(std::atan2(way.y, way.x)) + width / 2 + 360;
    const auto index = static_cast<std::size_t>(angle / width) % m_sectors.size();
    m_selected = m_sectors[index];
    m_circleSector->Object().SetLocalRotation(FromEuler({0, 0, width * static_cast<float>(index)}));
  }
  void ShowRing(bool shown) {
    m_ring->SetAlpha(shown ? 1 : 0);
    if (!shown) m_knob->SetLocalPosition(Vec3(0));
    const auto input = FindController<IInputController>();
    if (input) input->SetLookBlocker(LookBlocker::WeaponSlection, shown);
  }

  Ref<SceneObject> m_knob;
  Ref<CanvasGroup> m_ring;
  Ref<Image> m_circleSector;
  std::vector<Ref<WeaponUIView>> m_sectors;
  float m_minMagnitudeThreshold = 30;
  Vec2 m_start{0};
  Ref<WeaponUIView> m_selected;
};
const Registered<CircleSelectorController> registered;

}  // namespace
}  // namespace game
