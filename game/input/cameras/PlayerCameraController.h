#pragma once
#include "game/data/players/PlayerContainer.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/TheGame.h"
#include "game/input/cameras/IPlayerCameraController.h"
#include "game/player/PlayerComponent.h"
#include "game/player/records/LocalPlayerData.h"

namespace game {

struct IBattleSceneController;
struct IClientSettings;
struct IGamePlayerController;
struct IInputController;
struct IPlayerMoveController;
struct IRecoilController;
struct ITackleController;

class PlayerCameraController final : public PlayerComponent,
                                     public IPlayerCameraController,
                                     public ISnapshotRestoreable {
 public:
  float LookAngle() const override { return m_lookAngle; }
  void ChangeSensCam(float percentFromMax) override { m_savedSensPerc = percentFromMax; }
  void ChangeSensWeaponCam(float percentFromMax) override { m_weaponSensPerc = percentFromMax; }
  void Save(LocalPlayerSnapshot& snapshot) const override;
  void Restore(const LocalPlayerSnapshot& snapshot) override;

  Routine InitializationImpl() override;
  void OnPlayerInitialized() override;
  void OnPlayerUnInitialized() override;

 private:
  void OnLateUpdate();
  void OnBattleEnd() { StopLooking(); }
  void StopLooking();
  const PlayerContainer::CameraSettings& Settings() const;
  float Sensitivity() const;
  void RotateView(Vec3 delta);
  void RotateInertially(Vec3 delta, const CameraStyleData& style);
  void RotateViewTackle(Vec3 delta);
  Vec2 Coast();
  void Turn(float pitch, float yaw);
  void EndTilt();

  Ref<IGamePlayerController> m_player;
  Ref<IBattleSceneController> m_battleSceneController;
  Ref<IInputController> m_inputController;
  Ref<IPlayerMoveController> m_move;
  Ref<ITackleController> m_tackle;
  Ref<SceneObject> m_cameraHolder;
  Ref<IRecoilController> m_cameraRecoil;
  LazyInjection<IClientSettings> m_clientSettings;

  float m_savedSensPerc = 1, m_weaponSensPerc = 1;
  float m_lookAngle = 0, m_tilt = 0;  // the second: what a slide has added to the first
  Vec2 m_speed{0};                    // with which it runs on: pitch and yaw, degrees in each tuned frame
};

}  // namespace game
