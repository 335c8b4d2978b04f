#pragma once
#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "game/input/BattleControls.h"

namespace game {

struct InputSettingsContainer;

// Plays by touch: a finger on the stick walks, one beside all controls looks around. In a battle a finger on a button
// looks around, too, so that one thumb can aim and fire. Only the left fire button and the knife don't allow that.
class MobileInputController final : public Tracked, public IInputLobbyWrapperController {
 public:
  explicit MobileInputController(Ref<InputSettingsContainer> settings);
  void InsertUIControls(const UIControlsContainer& controls) override;
  void InsertUIControls(const UIBattleControllsContainer& controls);

  Vec2 MoveAxis() const override;
  Vec3 RotationAxis() const override { return m_rotation; }
  void Update() override;
  void ResetInput() override;
  void OnGameUIActivated(bool active) override { m_isGameUiActive = active; }

  static Vec3 RotationBy(Vec2 pixels, Vec2 sensitivity);    // pitch, yaw
  int CameraFingerId() const { return m_finger; }           // the camera finger, which turns the view; -1: none
  bool IsDraging() const { return m_isDraging; }            // whether the camera finger moves
  Vec3 RotationNormal() const { return m_rotationNormal; }  // the camera finger's last direction: right, down
  float RotationSpeed() const { return m_rotationSpeed; }   // squared change of RotationAxis since the last frame
  Event<> TackleAction;                                     // one finger rests while another one taps twice

 private:
  struct Looking {
    int finger;
    bool isOnButton;
  };
  struct Early {
    int finger;
    Ref<UIButtonController> button;
  };

  void Land(const Touch& touch);
  bool IsHitInLookArea(Vec2 position, int finger) const;
  bool IsFree(Vec2 position) const;
  bool IsOnStick(int finger) const;
  Ref<UIButtonController> LandsEarlyOn(Vec2 position, int finger) const;
  void PressEarly();
  void TakeWaiting();
  void ChooseFinger();
  void FollowFinger(Vec2 position);
  void CheckDoubleTap();
  void OnLobbyPlayer() { m_rotation = Vec3(0); }

  Ref<InputSettingsContainer> m_settings;
  Ref<Joystick> m_stick;
  bool m_isGameUiActive = true;
  std::vector<Looking> m_looking;  // fingers that could turn the view, in order of landing
  std::vector<int> m_waiting;      // fingers that landed before the controls were shown, and don't walk or look yet
  int m_finger = Nobody;           // the one of m_looking that turns the view
  bool m_hasMoved = false;
  Vec2 m_lastPosition{0};
  Vec3 m_rotation{0}, m_rotationNormal{0};
  float m_rotationSpeed = 0;
  bool m_isDraging = false;
  static constexpr int Nobody = -1;

  bool m_isBattle = false;
  Ref<UIButtonController> m_buttonFire, m_buttonMelle;
  std::vector<Ref<UIButtonController>> m_held;  // buttons that one holds, unlike those that one taps
  std::vector<Early> m_early;                   // fingers that landed on a button of m_held while it took no touches
  int m_tapCount = 0;
  double m_tapsUntil = 0;
};

}  // namespace game
