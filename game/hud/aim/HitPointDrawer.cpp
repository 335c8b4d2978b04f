#include <vector>

#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/hud/IBattleWidget.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// Draws a small mark wherever a shot has hit an enemy.
class HitPointDrawer final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_weapons = localPlayer.PlayerWeaponController();
    m_mainCamera = localPlayer.CameraInfo()->mainCamera;
    m_weapons->GettedShootInfo += {this, &HitPointDrawer::OnShoot};
    for (int i = 0; i < m_maxNumberOfHits; ++i) m_points.push_back(MakePoint());
  }
  void OnFrame() override {
    for (HitPoint& point : m_points) {
      if (!point.image->IsEnabled()) continue;
      const float age = static_cast<float>(Clock::Now() - point.shownAt) / m_hitPointDuration;
      point.image->color.a = m_hitPointTransparencyCurve.At(age);
      if (age >= 1) point.image->Enable(false);
    }
  }
  static void Fields(auto&& field) {
    using T = HitPointDrawer;
    field(Names<&T::m_hitPointSprite, &T::m_maxNumberOfHits, &T::m_hitPointDuration, &T::m_spriteSizeDelta,
                &T::m_weaponsTypes, &T::m_hitPointTransparencyCurve>);
  }

 private:
  struct HitPoint {
    Ref<Image> image;
    double shownAt = 0;
  };

  HitPoint MakePoint() {
    SceneObject& object = SceneObject::Create("HitPoint", Object());
    object.Add<UiRect>().SetSizeDelta(Vec2(m_spriteSizeDelta));
    Image& image = object.Add<Image>();
    image.sprite = m_hitPointSprite;
    image.touchable = false;
    image.Enable(false);
    return {image};
  }
  void OnShoot(const ShootInfo& shot) {
    const Ref<IWeaponController> weapon = m_weapons->CurrentWeapon();
    if (!shot.isEnemy || !weapon || !Has(FlaggedWeaponType{m_weaponsTypes}, weapon->Preset().type)) return;
    const auto free = std::ranges::find_if(m_points, [](const HitPoint& point) { return !point.image->IsEnabled(); });
    if (free == m_points.end()) return;
    const Vec2 at = UIUtils::WorldToCanvas(*RectOf(Object()), shot.position, *m_mainCamera);
    RectOf(free->image->Object())->SetAnchoredPosition(at);
    free->shownAt = Clock::Now();
    free->image->color.a = m_hitPointTransparencyCurve.At(0);
    free->image->Enable(true);
  }

  Ref<Sprite> m_hitPointSprite;
  int m_maxNumberOfHits = 0;
  float m_hitPointDuration = 1, m_spriteSizeDelta = 0;
  std::uint32_t m_weaponsTypes = 0;  // flags of FlaggedWeaponType
  Curve m_hitPointTransparencyCurve;

  Ref<IPlayerWeaponController> m_weapons;
  Ref<Camera> m_mainCamera;
  std::vector<HitPoint> m_points;
};
const Registered<HitPointDrawer> registered;

}  // namespace
}  // namespace game
