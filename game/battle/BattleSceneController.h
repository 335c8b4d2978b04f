#pragma once
#include <array>
#include <memory>
#include <optional>
#include <string>

#include "engine/net/NetObject.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/tools/Timers.h"
#include "game/foundation/tools/WhenReady.h"

namespace game {

class EndBattlePresenter;
class RespawnController;

// The hub of a battle's scene: brings this client's player in, and knows everybody's. The master counts for the teams.
class BattleSceneController final : public BaseGameObject,
                                    public IBattleSceneController,
                                    public NetCalls,
                                    public NetState {
 public:
  BattleSceneController();
  ~BattleSceneController() override;

  game::SceneType SceneType() const override { return game::SceneType::BattleScene; }
  Ref<Camera> MainCamera() const override { return m_myPlayer ? m_myPlayer->MainCamera : nullptr; }
  const PlayerContainer& PlayerPreset() const override { return *m_playerPreset; }
  const ComboContainer& GetComboInfo() const override { return *m_comboPreset; }

  Ref<PlayerModel> MyPlayer() const override { return m_myPlayer; }
  std::vector<Ref<PlayerModel>> AllPlayerModels() const override;
  std::vector<Ref<PlayerModel>> OtherPlayerModels() const override;
  std::vector<Ref<PlayerModel>> EnemyModels() const override;
  std::vector<Ref<PlayerModel>> FriendModels() const override;
  Ref<IGamePlayerController> GetPlayerByID(std::string_view id) const override;
  Ref<IGamePlayerController> GetPlayerByPhoton(Actor actor) const override;

  void OnTeamSelectedForLocalPlayer(Delegate<> then) override { m_teamSelected.Ask(std::move(then)); }
  void AddNewPlayer(PlayerModel& player) override;
  void RemovePlayer(PlayerModel& player) override;
  void RespawnPlayer(PlayerModel& player) override;
  void RespawnPlayer(PlayerModel& player, int spawnIndex) override;

  std::vector<Ref<StatPlayer>> PlayersStats() const override;
  int TeamScore(Team team) const override { return m_scores[static_cast<std::size_t>(team)]; }
  int FriendScore() const override;
  int EnemyScore() const override;
  void AddTeamScore(Team team, int amount) override;
  void SetTeamScore(Team team, int score) override;
  int BattleFrameRateMean() const override;

  void ListCalls(Calls& calls) override;
  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;

  void OnCreate() override;
  void OnStart() override;
  void OnLateFrame() override;
  void OnDestroy() override;
  static void Fields(auto&& field) {
    using T = BattleSceneController;
    field(Names<&T::m_fpsMeanTime, &T::m_battleFpsMeanTime, &T::m_comboPreset, &T::m_playerPreset>);
  }

 private:
  // From the scene's first frame to one's own player in it.
  Routine Begin();
  Routine ChooseTeam();
  static Routine GiveUp(std::string why);  // never ends: the scene does
  std::optional<Team> TeamFromServer() const;
  bool MayEnter() const;
  void CreatePlayer();

  void Place(PlayerModel& player, const RespawnController& place) const;
  void OnScorePlayerChanged();

  void AddTeamScoreRPC(Team team, std::int16_t amount, const Caller& caller);
  void SetTeamScoreRPC(Team team, std::int16_t score);

  float m_fpsMeanTime = 3, m_battleFpsMeanTime = 10;  // seconds
  Ref<ComboContainer> m_comboPreset;
  Ref<PlayerContainer> m_playerPreset;

  WhenReady m_teamSelected, m_initialized;
  std::unique_ptr<EndBattlePresenter> m_ending;
  std::vector<Ref<PlayerModel>> m_players;  // in the order of coming
  Ref<PlayerModel> m_myPlayer;
  std::vector<Ref<StatPlayer>> m_stats;  // best first
  std::array<int, 3> m_scores{};         // by team; nobody scores for none

  std::optional<FrameCounter> m_frameCounter;
  float m_sinceFrameRate = 0;
  std::vector<int> m_frameRates;
};

}  // namespace game
