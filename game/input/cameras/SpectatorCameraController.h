#pragma once
#include "game/data/players/LobbyContainers.h"
#include "game/input/cameras/AbstractCameraController.h"
#include "game/player/IGamePlayerController.h"

namespace game {

class CameraDamper;

// What a dead player sees: first the own body, then the way to the killer, and over the killer's shoulder until the own
// next life. Around from there, if the killer is dead, too.
class SpectatorCameraController final : public AbstractCameraController {
 public:
  void ActivateSpectatorCamera() { m_isActive = true; }  // follows whom it watches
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
  Ref<SceneObject> Body() const;  // the falling one, if there is one

  Ref<SpectatorCameraContainer> m_data;
  Ref<CameraDamper> m_cameraDamper;
  float m_offset = 2, m_maxDeathDistance = 5;  // metres

  Ref<IGamePlayerController> m_player, m_targetPlayer;  // the local one, and its killer
  Ref<SceneObject> m_seen;                              // no wall comes between it and the camera
  bool m_isActive = false;
  struct {
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
  } m_start;           // of the flight to the killer
  float m_flight = 1;  // the share of it that is over
  float m_reach = 0;   // metres that walls leave behind the killer
  RoutineHandle m_watching;
};

}  // namespace game
