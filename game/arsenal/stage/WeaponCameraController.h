#pragma once
#include <optional>

#include "engine/assets/Curve.h"
#include "game/input/cameras/InventoryCameraController.h"

namespace game {

// The camera stands at home until the player touches the weapon, and then circles around it. After a while without
// touches it goes home, except while the player paints.
class WeaponCameraController : public InventoryCameraController {
 public:
  enum class Home { FullScreen, Painting };
  void SetHome(Home);  // moves the camera there at once

  void ResetTransform() override;
  void Touched() override;

  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = WeaponCameraController;
    InventoryCameraController::Fields(field);
    field(Names<&T::m_nearDistanceMod, &T::m_fullScreenHomePosition, &T::m_paintingHomePosition, &T::m_weaponTransform,
                &T::m_translateFromHomeTime, &T::m_translateFromHomeCurve, &T::m_waitGoHome, &T::m_translateOnOrbitTime,
                &T::m_translateOnOrbitCurve, &T::m_changeHomeSmooth>);
  }

 protected:
  Pose TranslateInner() const override;

 private:
  Pose HomePose() const;  // relative to the camera's parent
  double SecondsOnWayHome() const;
  void MoveHome();
  void TurnBack(float share);
  float Distance() const;  // radius of the camera's circle; greater where the weapon is seen end-on

  float m_nearDistanceMod = 0.9f;
  Ref<SceneObject> m_fullScreenHomePosition, m_paintingHomePosition, m_weaponTransform;
  float m_translateFromHomeTime = 1, m_waitGoHome = 2, m_translateOnOrbitTime = 1,
        m_changeHomeSmooth = 0.1f;  // seconds
  Curve m_translateFromHomeCurve, m_translateOnOrbitCurve;

  Home m_home = Home::FullScreen;
  bool m_previewMode = false;  // true: the camera doesn't go home by itself; the key P toggles this
  bool m_isAtHome = true;
  double m_leftHomeAt = 0, m_lastTouch = 0;
  std::optional<Vec2> m_lastTurn;  // degrees between home and the camera when its way home began
};

}  // namespace game
