#pragma once
#include <array>
#include <memory>
#include <string>

#include "game/player/life/LivingPlayer.h"
#include "game/player/records/LocalPlayerData.h"
#include "game/presentation/skin/ISkinAnimation.h"

namespace game {

// The root of a person or a bot in a battle. Its template is "PlayerRepresent" or "BotRepresent".
class PlayerController final : public LivingPlayer,
                               public NetCreated,
                               public ISnapshotRestoreable,
                               public ISkinHelperModel {
 public:
  void Init(const game::PlayerInitializationData&) override;
  const game::PlayerInitializationData& PlayerInitializationData() const override { return m_data; }

  Ref<NetObject> View() const override { return Object().Find<NetObject>(); }
  Ref<PlayerModel> CurrentPlayerModel() const override { return m_model.get(); }
  Ref<SceneObject> HeadPoint() const override;
  Ref<game::IKAimController> IKAimController() const override;
  Ref<PlayerAnimationEventsController> AnimationEventsController() const override;
  bool IsCurrentPlayer() const override { return m_isCurrentPlayer; }
  bool IsPlayer() const override { return m_isPlayer; }
  bool IsBotControl() const override { return !m_isPlayer; }
  bool IsControlable() const override { return View()->IsMine(); }
  void PerformDestroy() override;

  // Points from the player's feet up, and its head. They are looked up in every fifth frame, so asking often is cheap.
  using AimPoints = std::array<Vec3, 21>;
  const AimPoints& FindAimPoints();

  const std::string& NickName() const override { return m_data.PlayerName; }
  int CurrentAvatarIndex() const override { return m_avatarIndex; }
  bool IsVisible(LayerMask layers) const override;
  bool IsVisible(Vec3 from, float distance, LayerMask layers) const override;

  Ref<SceneObject> M_TPVRoot() const override;
  Ref<SceneObject> M_FPVRoot() const override;
  Ref<SceneObject> HeadBone() const override;
  Ref<Animator> PlayerAnimator() const override;

  void Save(LocalPlayerSnapshot&) const override;
  void Restore(const LocalPlayerSnapshot&) override;

  void OnCreate() override;
  void OnNetCreated(const NetValues& data) override;
  void OnFrame() override;
  void OnDestroy() override;
  void ListCalls(Calls& calls) override;

  static void Fields(auto&& field) {
    using T = PlayerController;
    field(Names<&T::m_characterPrefab, &T::m_cameraPrefab, &T::m_vfxPrefab, &T::m_lowHealthThreshold>);
  }

 private:
  void InitRPC(const Bytes&);
  void InitBotRPC(const Bytes&);
  void UnInitBotRPC();
  void BeginInitialization(std::optional<game::PlayerInitializationData>);
  void UnInit();

  Routine Initialize();
  void BuildModel();
  void PrepareLocalPlayer();
  void OnPresetUpdated();
  void PrepareBot();
  void StartLocalPlayer();
  void OnlyWatch();
  Routine JoinScene();

  void SetAvatar(int index);
  void SetAvatarRPC(std::int16_t index);
  void OnPlayerChanged(RoomPlayer&);
  void UpdateTeam();

  Ref<SceneObject> m_characterPrefab, m_cameraPrefab, m_vfxPrefab;
  bool m_isPlayer = false, m_isCurrentPlayer = false, m_hasTeam = false;
  int m_avatarIndex = 0;
  game::PlayerInitializationData m_data;
  RoutineHandle m_initialization;        // only the first call of Init starts it
  std::unique_ptr<PlayerModel> m_model;  // null until the player comes into the battle
  AimPoints m_cachedPoints{};
  std::uint64_t m_nextPoints = 0;  // the frame in which m_cachedPoints are looked up again
};

}  // namespace game
