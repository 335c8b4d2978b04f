#pragma once
#include "engine/core/Scene.h"
#include "game/data/players/LobbyContainers.h"
#include "game/input/InputChecker.h"
#include "game/input/cameras/AbstractCameraController.h"

namespace game {

class CameraDamper;
struct ILobbyInputController;

// The player turns the camera around a character.
class OrbitState final : public ICameraState {
 public:
  struct Settings {
    Ref<SceneObject> target;
    Ref<LobbyCameraContainer> data;
    const InputChecker* left;  // these two outlive the state
    const InputChecker* right;
    Ref<CameraDamper> damper;  // null: the camera follows at once
  };
  explicit OrbitState(const Settings& settings);

  Vec3 TargetPosition() const override { return m_position; }
  Quat TargetRotation() const override { return m_rotation; }
  void OnLateUpdate() override;

 private:
  // When one side of the screen was touched.
  struct Touching {
    bool hasInput = false;
    double last = 0, start = 0;
  };
  Touching Look(InputTrigger side) const;
  void Turn();
  void TurnBack();
  Vec3 Offset();

  const Settings m_settings;
  Ref<ILobbyInputController> m_input;
  Vec3 m_position{0};
  Quat m_rotation{1, 0, 0, 0};
  bool m_hasBegun = false;
  float m_lookAngleV = 0, m_lookAngleH = 0;  // degrees
  Vec2 m_speed{0};                           // of pitch and yaw; fades after a swipe
  float m_offsetXFactor = 1;                 // 1: the offset at rest, 0: the one while walking
};

// The camera looks at a character, who stands aside so that there is room for a screen.
class CharacterEditorState final : public ICameraState {
 public:
  CharacterEditorState(Ref<SceneObject> target, Ref<LobbyCameraContainer> data) : m_target(target), m_data(data) {}
  Vec3 TargetPosition() const override { return m_position; }
  Quat TargetRotation() const override { return m_rotation; }
  void OnLateUpdate() override;

 private:
  Ref<SceneObject> m_target;
  Ref<LobbyCameraContainer> m_data;
  Vec3 m_position{0};
  Quat m_rotation{1, 0, 0, 0};
};

// A short move of the camera that goes with an animation of the character.
class CameraMove {
 public:
  CameraMove(const AnimationTrigger& data, Ref<SceneObject> target) : m_data(data), m_target(target) {}
  bool Advance(SceneObject& camera, Vec3 from, Quat fromRotation);  // false: that was the last step

 private:
  const AnimationTrigger m_data;
  Ref<SceneObject> m_target;
  float m_currentTime = 0;
};

}  // namespace game
