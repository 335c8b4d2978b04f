#pragma once
#include "engine/core/Scene.h"
#include "game/foundation/EventParams.h"
#include "game/input/IInputWrapperController.h"

namespace game {

struct InputSettingsContainer;

// Plays by touch: a finger on the stick walks, one beside all controls looks around.
class MobileInputController final : public Tracked, public IInputLobbyWrapperController {
 public:
  explicit MobileInputController(Ref<InputSettingsContainer> settings);
  void InsertUIControls(const UIControlsContainer& controls) override { m_stick = controls.joystick; }

  Vec2 MoveAxis() const override;
  Vec3 RotationAxis() const override { return m_rotation; }
  void Update() override;
  void ResetInput() override;
  void OnGameUIActivated(bool active) override { m_isGameUiActive = active; }

 private:
  bool IsHitInLookArea(Vec2 position, int finger) const;
  void FollowFinger(Vec2 position);
  void OnLobbyPlayer(EventParams) { m_rotation = Vec3(0); }

  Ref<InputSettingsContainer> m_settings;
  Ref<Joystick> m_stick;
  bool m_isGameUiActive = true;
  int m_finger = Nobody;  // that looks around
  bool m_hasMoved = false;
  Vec2 m_lastPosition{0};
  Vec3 m_rotation{0};
  static constexpr int Nobody = -1;
};

}  // namespace game
