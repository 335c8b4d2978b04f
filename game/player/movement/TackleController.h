#pragma once
#include "engine/net/NetObject.h"
#include "game/data/players/TackleContainer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/IPlayerMoveController.h"

namespace engine {
class CharacterController;
}

namespace game {

struct IGamePlayerController;

// The slide after a run: down, along the ground, and up again. The player's own client decides; others only show it.
class TackleController final : public BaseGameObject, public ITackleController, public NetCalls {
 public:
  enum class TackleState { None, Crouching, Sliding, StandingUp };

  bool StartTackle();      // false: it isn't possible now
  void Advance();          // called in each frame, in a long one several times
  bool InterruptTackle();  // ends the slide; false: it can't be ended now, or is ending already
  TackleState CurrentState() const { return m_state; }
  Event<TackleState> TackleStateChanged;

  float CurrentSpeed() const;          // metres a second
  float CurrentRotationSpeed() const;  // how well the player can steer
  float CharacterHeightOffset() const { return m_heightOffset; }
  const TackleContainer& Preset() const { return *m_preset; }

  float CurrentCameraTilt() const override;
  float CurrentMinVerticalAngle() const override;
  float CurrentMaxHorizontalAngle() const override;
  float GetCameraSensReduction(float angle) const override;
  float CooldownTime() const override { return m_cooldown; }

  void OnCreate() override;
  void ListCalls(Calls& calls) override;
  static void Fields(auto&& field) { field(Names<&TackleController::m_preset>); }

 private:
  struct Phase;
  Phase Current() const;
  float Part() const;  // the part of the present state that has passed, 0 to 1
  void Enter(TackleState state);
  void SetHeight(float height);
  void SetCameraHeight(float height);

  void Finish();

  // Called on other clients, for their copies of the player.
  void TackleTPS();
  void InterruptTackleTPS();
  Routine StopByItself();

  Ref<TackleContainer> m_preset;
  Ref<IGamePlayerController> m_player;
  Ref<CharacterController> m_body;

  TackleState m_state = TackleState::None;
  float m_time = 0;  // seconds in the present state
  bool m_interrupted = false;
  float m_cooldown = 0;
  float m_standingHeight = 0, m_standingEyes = 0, m_heightOffset = 0;
  RoutineHandle m_stopping;
};

}  // namespace game
