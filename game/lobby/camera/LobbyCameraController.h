#pragma once
#include <deque>
#include <memory>

#include "game/input/InputChecker.h"
#include "game/input/cameras/AbstractCameraController.h"

namespace engine {
struct StateInfo;
}

namespace game {

class CameraDamper;
class CameraMove;
struct LobbyCameraContainer;
struct EnableMainRenderer;
struct LobbyPlayerInstantiated;
class LobbyPlayerController;

// Follows the player's character through the lobby.
class LobbyCameraController final : public AbstractCameraController {
 public:
  LobbyCameraController();
  ~LobbyCameraController() override;
  static Ref<LobbyCameraController> Current();
  static constexpr int Order = -1;  // before names and menus, which ask in the same frame what the camera sees

  void SetOrbitState();
  void SetCharacterEditorState();  // until the lobby is drawn again after a preview; then the camera flies back
  bool InTransition() const { return m_transition.IsRunning(); }
  void StopCurrentTransition() { m_transition.Stop(); }
  Vec3 DesiredMoveDirection() const { return ZeroOffsetRotation() * Vec3(0, 0, 1); }  // forward, on the ground
  Quat ZeroOffsetRotation() const;                                                    // the camera's yaw alone

  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;

  static void Fields(auto&& field) {
    using T = LobbyCameraController;
    field(Names<&T::m_data, &T::m_nearPlane>);
    field("m_Camera", &T::m_movedCamera);
    field(Names<&T::m_cameraDamper>, Optional);
  }

 private:
  void OnPlayer(const LobbyPlayerInstantiated& entered);
  void OnPlayerState(const StateInfo& state);
  void OnMainRenderer(const EnableMainRenderer& renderer);

  void SetState(std::unique_ptr<ICameraState> state);
  Routine MoveOver(Vec3 from, Quat fromRotation);
  Vec3 AroundPlayer(Vec3 from, Vec3 to, float share) const;
  void PlayMoves();

  Routine HideCoveredNicknames();
  bool IsCovered(const LobbyPlayerController& player) const;

  Ref<LobbyCameraContainer> m_data;
  Ref<SceneObject> m_movedCamera;  // moved by m_moves
  float m_nearPlane = 0.1f;
  Ref<CameraDamper> m_cameraDamper;

  Ref<LobbyPlayerController> m_targetPlayer;
  RoutineHandle m_transition;
  InputChecker m_leftInputChecker, m_rightInputChecker;
  std::deque<std::unique_ptr<CameraMove>> m_moves;  // the first one plays while m_isMoving, the others wait
  bool m_isMoving = false;
  bool m_isMainRendererOn = true, m_isInEditor = false;
};

}  // namespace game
