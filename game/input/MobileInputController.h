#pragma once
#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "game/input/BattleControls.h"

namespace game {

struct InputSettingsContainer;

// Plays by touch: a finger on the stick walks, one beside all controls looks around. In a battle it may also begin on a
// button, so that a thumb aims and fires at once; fire on the left and the knife are the exceptions.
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

  static Vec3 RotationBy(Vec2 pixels, Vec2 sensitivity);    // up, sideways
  int CameraFingerId() const { return m_finger; }           // the finger that turns the view; -1: none
  bool IsDraging() const { return m_isDraging; }            // whether that finger moves
  Vec3 RotationNormal() const { return m_rotationNormal; }  // that finger's last way, of length 1: right, down
  float RotationSpeed() const { return m_rotationSpeed; }   // how much that way changed, squared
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
  std::vector<int> m_waiting;      // fingers that landed before the controls were seen: they may walk or look around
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
  std::vector<Early> m_early;                   // fingers that landed on such a button while it took no touches
  int m_tapCount = 0;
  double m_tapsUntil = 0;
};

}  // namespace game
