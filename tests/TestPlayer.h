#pragma once
#include <string>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "engine/net/NetObject.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/Broadcaster.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/IPlayerMoveController.h"

namespace game {

// For tests: a character with nothing to it. Kind: the interface that its scene wants.
template <class Kind> struct TestCharacter : BaseGameObject, Kind {
  SceneObject& Object() const override { return Component::Object(); }
  Ref<NetObject> View() const override { return Object().template Find<NetObject>(); }
  Ref<PlayerModel> CurrentPlayerModel() const override { return nullptr; }
  Ref<SceneObject> HeadPoint() const override { return nullptr; }
  Ref<game::IKAimController> IKAimController() const override { return nullptr; }
  Ref<PlayerAnimationEventsController> AnimationEventsController() const override { return nullptr; }
  bool IsCurrentPlayer() const override { return View()->IsMine(); }
  bool IsPlayer() const override { return true; }
  bool IsBotControl() const override { return false; }
  bool IsControlable() const override { return IsCurrentPlayer(); }
  void PerformDestroy() override { View()->DestroyForAll(); }
};

// For tests: somebody in a battle who does nothing but stand there and be walked around.
class TestPlayer : public TestCharacter<IGamePlayerController>, public IMoveSync, public NetCreated {
 public:
  using Needs = Beside<NetObject>;

  void OnNetCreated(const NetValues&) override {
    TrySetInited();
    ControllersManager::Instance().Broadcaster().Invoke(BroadcasterEventCodes::PlayerCreated,
                                                        PlayerCreationEventData{*this});
  }
  static void Fields(auto&&) {}

  bool Grounded() const override { return true; }
  float TargetSpeedSide() const override { return m_side; }
  void SetTargetSpeedSide(float speed) override { m_side = speed; }
  float TargetSpeedStraight() const override { return m_straight; }
  void SetTargetSpeedStraight(float speed) override { m_straight = speed; }
  float HeightOffset() const override { return 0; }

  const game::PlayerInitializationData& PlayerInitializationData() const override { return m_data; }
  const std::string& NickName() const override { return m_data.PlayerName; }
  int CurrentAvatarIndex() const override { return 0; }
  int CurrentHp() const override { return 1000; }
  int MaxHp() const override { return 1000; }
  int DesiredHealth() const override { return 1000; }
  int CurrentArmor() const override { return 0; }
  int MaxArmor() const override { return 0; }
  bool IsDead() const override { return false; }
  bool IsStunned() const override { return false; }
  bool IsEnemy() const override { return false; }
  bool IsVisible() const override { return true; }
  bool IsVisible(Vec3) const override { return true; }
  bool IsVisible(Vec3, float, LayerMask) const override { return true; }
  std::span<const Vec3> FindAimPoints() override { return {}; }
  void AddHealthAndArmor(int, int) override {}
  void SetHealthAndArmor(int, int) override {}
  void ActivateImmortal(float, float, bool) override {}
  void ActivateInvisibility(float) override {}
  void StopInvisibility() override {}
  void TryStun() override {}
  void TryRespawnLocalPlayer() override {}
  void ResetPlayerOnStartMatch(int) override {}

  Ref<game::PlayerControllersManager> PlayerControllersManager() const override { return nullptr; }
  Ref<IPlayerMoveController> PlayerMoveController() const override { return nullptr; }
  Ref<IPlayerWeaponController> PlayerWeaponController() const override { return nullptr; }
  Ref<IPlayerAbilityController> PlayerAbilityController() const override { return nullptr; }
  Ref<IPlayerCameraController> PlayerCameraController() const override { return nullptr; }
  Ref<IKillsController> KillsController() const override { return nullptr; }
  Ref<IPointsController> PointsController() const override { return nullptr; }
  Ref<IComboController> ComboController() const override { return nullptr; }
  Ref<IAutoAimController> AutoAimController() const override { return nullptr; }
  Ref<RuntimePlayerSkinController> SkinController() const override { return nullptr; }
  Ref<game::PlayerEffectController> PlayerEffectController() const override { return nullptr; }
  Ref<PlayerStateController> StateController() const override { return nullptr; }
  Ref<CharacterInfoModel> CharacterInfo() const override { return nullptr; }
  Ref<CameraInfoModel> CameraInfo() const override { return nullptr; }

 private:
  game::PlayerInitializationData m_data;
  float m_side = 0, m_straight = 0;
};

// Lets this client's player into a battle's scene.
struct TestBattle : Component {
  void OnStart() override { NetObject::Create("TestPlayer", Vec3{0}, Quat{1, 0, 0, 0}); }
  static void Fields(auto&&) {}
};

}  // namespace game
