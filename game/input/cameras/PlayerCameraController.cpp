#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/players/PlayerContainer.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/input/IInputController.h"
#include "game/input/cameras/IPlayerCameraController.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerComponent.h"
#include "game/player/PlayerStateController.h"
#include "game/player/records/LocalPlayerData.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IRecoilController.h"

namespace game {
namespace {

constexpr float MaxRotateAngleCamX = 89;

// The length of a frame for which designers tuned the camera's numbers. A frame twice as long counts as two, and so on:
// a finger turns the view equally far at every frame rate.
constexpr float TunedFrame = 1 / 60.0f;
float TunedFrames() { return Clock::FrameTime() / TunedFrame; }

// Makes slow fingers slower and quick ones quicker: slow ones aim finely, quick ones turn around.
float Shaped(float delta, const CameraStyleData& style) {
  float shaped = delta * delta;
  if (shaped < 1) shaped = std::min(1.0f, shaped * style.SmallNumbersMultipler);
  if (shaped > style.DeltaToReact) shaped = std::clamp(shaped, style.DeltaMin, style.DeltaMax);
  return std::copysign(shaped, delta);
}

}  // namespace

class PlayerCameraController final : public PlayerComponent,
                                     public IPlayerCameraController,
                                     public ISnapshotRestoreable {
 public:
  float LookAngle() const override { return m_lookAngle; }
  void ChangeActiveRotateCamera(bool isActive) override { m_isActiveRotate = isActive; }
  void ChangeSensCam(float percentFromMax) override { m_savedSensPerc = percentFromMax; }
  void ChangeSensWeaponCam(float percentFromMax) override { m_weaponSensPerc = percentFromMax; }

  void Save(LocalPlayerSnapshot& snapshot) const override {
    if (m_cameraHolder) snapshot.Rotation = ToEuler(m_cameraHolder->Rotation()).y;
  }

  void Restore(const LocalPlayerSnapshot& snapshot) override {
    m_lookAngle = 0;
    if (m_cameraHolder) m_cameraHolder->SetRotation(FromEuler({0, snapshot.Rotation, 0}));
  }

  Routine InitializationImpl() override {
    co_await until([this] {
      m_battleSceneController = FindController<IBattleSceneController>();
      m_inputController = FindController<IInputController>();
      return m_battleSceneController && m_inputController;
    });
  }

  void OnPlayerInitialized() override {
    if (!Controller()->IsCurrentPlayer()) return;
    m_player = Object().Find<IGamePlayerController>();
    m_move = m_player->PlayerMoveController();
    m_tackle = Object().Find<ITackleController>();
    const Ref<CameraInfoModel> rig = m_player->CameraInfo();
    m_cameraHolder = rig->cameraHolder;
    m_cameraRecoil = rig->Object().FindInChildren<IRecoilController>();
    UpdateManager::Instance().LateUpdateEvt += {this, &PlayerCameraController::OnLateUpdate};
    m_player->LocalPlayerRespawned += {this, &PlayerCameraController::StartLife};
    Broadcaster::On<BattleFinished>() += {this, &PlayerCameraController::StopLooking};
  }

 private:
  // Ends what still turned the view when the last life ended.
  void StartLife() {
    m_tilt = 0;
    m_speed = Vec2(0);
  }

  void OnLateUpdate() {
    if (m_player->IsDead() || m_player->IsStunned() || !m_isActiveRotate || !m_inputController) return;
    Vec3 delta = m_inputController->GetViewRotation();
    if (m_cameraRecoil) delta *= Vec3(m_cameraRecoil->CurrentSens(), 0);
    const bool slides = m_player->StateController()->CurrentState() == PlayerStateController::PlayerState::Tackle;
    if (slides && m_tackle && m_move) return RotateViewTackle(delta);
    EndTilt();
    RotateView(delta);
    if (m_cameraRecoil) m_cameraRecoil->UpdateRecoil();
  }

  void StopLooking() { UpdateManager::Instance().LateUpdateEvt -= {this, &PlayerCameraController::OnLateUpdate}; }

  const PlayerContainer::CameraSettings& Settings() const {
    const PlayerContainer& preset = m_battleSceneController->PlayerPreset();
    if (m_inputController->IsDropCameraControl()) return preset.cameraDropSettings;
    return m_clientSettings->Graphics().Use60FPS ? preset.camera60fps : preset.camera30fps;
  }

  float Sensitivity() const {
    constexpr float Least = 0.5f;  // one can look around even with the slider at its end
    const float wished = std::max(m_clientSettings->Controls().CameraSens.Value(), Least);
    return wished * Settings().cameraSens * m_savedSensPerc * m_weaponSensPerc;
  }

  void RotateView(Vec3 delta) {
    const CameraStyleData& style = SettingsModel::Instance().CurrentConfig().CameraStyle;
    if (style.Type == CameraStyle::Inertial) return RotateInertially(delta, style);
    const Vec3 turn = delta * Sensitivity() * TunedFrame;
    Turn(turn.x, turn.y);
  }

  void RotateInertially(Vec3 delta, const CameraStyleData& style) {
    const float frames = TunedFrames();
    if (frames <= 0) return;
    const float strength = Sensitivity() * TunedFrame * frames;
    m_speed += Vec2(Shaped(delta.x / frames, style), Shaped(delta.y / frames, style)) * strength;
    const Vec2 turn = Coast();
    Turn(turn.x, turn.y);
  }

  // During a slide the view is led back gently if it turns too far away from the slide's direction, or down to the
  // player's own feet.
  void RotateViewTackle(Vec3 delta) {
    const Vec3 now = ToEuler(m_cameraHolder->Rotation());
    const float way = SignedAngle({0, 0, 1}, m_move->MoveDirection(), {0, 1, 0});
    const float aside = DeltaAngle(way, now.y), most = m_tackle->CurrentMaxHorizontalAngle();
    m_speed += Vec2(delta) * TunedFrame;
    if (aside * m_speed.y > 0) m_speed.y *= m_tackle->GetCameraSensReduction(aside);
    const Vec2 turn = Coast();
    const float share = 1 - std::exp(-Settings().speedRotate * Clock::FrameTime());
    const auto led = [share](float angle, float min, float max) {
      return Lerp(angle, std::clamp(angle, min, max), share);
    };
    const float tilt = m_tackle->CurrentCameraTilt() - m_tilt;
    m_tilt += tilt;
    m_lookAngle = led(DeltaAngle(0, now.x) + turn.x + tilt, -MaxRotateAngleCamX, -m_tackle->CurrentMinVerticalAngle());
    m_cameraHolder->SetRotation(FromEuler({m_lookAngle, way + led(aside + turn.y, -most, most), now.z}));
  }

  // How far the view runs on by itself in this frame. It gets slower and slower.
  Vec2 Coast() {
    const auto& settings = Settings();
    const float slowdown = std::clamp(settings.speedChange * TunedFrame, 0.01f, 1.0f);
    const float left = std::pow(1 - slowdown, TunedFrames());
    const Vec2 way = m_speed * (1 - left) / slowdown;
    m_speed *= left;
    return way * std::clamp(settings.speedRotate * TunedFrame, 0.0f, 1.0f);
  }

  void Turn(float pitch, float yaw) {
    const Vec3 now = ToEuler(m_cameraHolder->Rotation());
    m_lookAngle = std::clamp(DeltaAngle(0, now.x) + pitch, -MaxRotateAngleCamX, MaxRotateAngleCamX);
    m_cameraHolder->SetRotation(FromEuler({m_lookAngle, now.y + yaw, now.z}));
  }

  // A slide tilts the view. Standing up takes that back, but a jump out of the slide doesn't, so EndTilt does.
  void EndTilt() {
    constexpr float Haste = 10, Least = 0.01f;
    const float share = std::abs(m_tilt) < Least ? 1 : 1 - std::exp(-Haste * Clock::FrameTime());
    if (m_tilt != 0) Turn(-m_tilt * share, 0);
    m_tilt *= 1 - share;
  }

  Ref<IGamePlayerController> m_player;
  Ref<IBattleSceneController> m_battleSceneController;
  Ref<IInputController> m_inputController;
  Ref<IPlayerMoveController> m_move;
  Ref<ITackleController> m_tackle;
  Ref<SceneObject> m_cameraHolder;
  Ref<IRecoilController> m_cameraRecoil;
  LazyInjection<IClientSettings> m_clientSettings;

  float m_savedSensPerc = 1, m_weaponSensPerc = 1;
  bool m_isActiveRotate = true;
  float m_lookAngle = 0;
  float m_tilt = 0;  // how much of m_lookAngle is a slide's tilt
  Vec2 m_speed{0};   // how fast the view runs on: pitch and yaw, degrees in each TunedFrame
};

static const Registered<PlayerCameraController> registered;

}  // namespace game
