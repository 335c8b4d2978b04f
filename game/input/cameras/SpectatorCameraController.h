#pragma once
#include "game/data/players/LobbyContainers.h"
#include "game/input/cameras/AbstractCameraController.h"
#include "game/player/IGamePlayerController.h"

namespace game {

class CameraDamper;

// What a dead player sees: first their own body, then the way to the killer, and then over the killer's shoulder until
// the next life. If the killer is dead, too, the camera turns to where most of the battle is.
class SpectatorCameraController final : public AbstractCameraController {
 public:
  void ActivateSpectatorCamera() { m_isActive = true; }  // follows the killer, if there is one
  void DisableSpectatorCamera();

  void OnStart() override;
  void OnLateFrame() override;

  static void Fields(auto&& field) {
    using T = SpectatorCameraController;
    field(Names<&T::m_data, &T::m_offset, &T::m_maxDeathDistance>);
    field(Names<&T::m_cameraDamper>, Optional);
  }

 private:
  Routine WaitForPlayer();
  void OnDying(const PlayerDeathEventData& death);
  Routine Watch();
  Routine LookAtBody();
  void FlyToKiller();
  void Follow(Vec3 head);
  Routine LookAround();
  Quat WidestView() const;
  void Show(bool on);
  Ref<SceneObject> Body() const;  // the local player's body; null: there is none

  Ref<SpectatorCameraContainer> m_data;
  Ref<CameraDamper> m_cameraDamper;
  float m_offset = 2, m_maxDeathDistance = 5;  // metres

  Ref<IGamePlayerController> m_player;        // the local player
  Ref<IGamePlayerController> m_targetPlayer;  // the local player's killer
  Ref<SceneObject> m_seen;                    // the camera stays where no wall hides this object
  bool m_isActive = false;
  struct {
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
  } m_start;           // where the flight to the killer began
  float m_flight = 1;  // how much of the flight to the killer is over, 0 to 1
  float m_reach = 0;   // metres behind the killer that walls leave free
  RoutineHandle m_watching;
};

}  // namespace game
