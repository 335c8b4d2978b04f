#include "game/hud/others/BarDamageController.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/gui/widgets/Pool.h"
#include "game/presentation/AnimatorEvents.h"

namespace game {

void BarDamageController::OnCreate() {
  m_behaviour->StateExited += By(this, [this](const StateInfo& state) {
    if (state.nameHash == NameHash("Show")) PoolManager::Unspawn(Object());
  });
}

void BarDamageController::Show(const Hit& hit, Vec3 place, Ref<Camera> eye) {
  m_place = place;
  m_eye = eye;
  const float angle = glm::radians(Random::Shared().Between(0, 360));
  m_randomPoint = m_radius * Vec2(std::cos(angle), std::sin(angle));

  const Color& color = hit.isArmor ? m_armorColor : hit.isHead ? m_headColor : m_bodyColor;
  m_text->text = std::to_string(hit.damage);
  m_text->color = color;
  for (const Ref<Image>& part : m_numberPartsImages) {
    part->Enable(true);
    part->color = color;
  }
  const int parts = static_cast<int>(m_numberPartsImages.size());
  const int first = parts > 0 ? Random::Shared().Below(parts) : 0;
  for (int i = 0; i < std::min(m_partsCullingCount, parts); ++i)
    m_numberPartsImages[(first + i) % parts]->Enable(false);
  m_animator->Play("Show");
  Place();
}

void BarDamageController::OnFrame() { Place(); }

void BarDamageController::Place() {
  if (!m_eye) return;
  constexpr float ClockAndOwnHeight = 150;  // canvas units from the top: room for the clock and this number
  const UiRect& canvas = *RectOf(*Object().Parent());
  const Vec2 at = UIUtils::WorldToCanvas(canvas, m_place, *m_eye) + m_offset + m_randomPoint;
  RectOf(Object())->SetAnchoredPosition({at.x, std::min(at.y, canvas.Size().y / 2 - ClockAndOwnHeight)});
}

static const Registered<BarDamageController> registered;

}  // namespace game
