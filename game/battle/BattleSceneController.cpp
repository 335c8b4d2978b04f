#include <algorithm>
#include <array>
#include <memory>
#include <numeric>
#include <optional>
#include <string>

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/net/NetObject.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/PlaceChoice.h"
#include "game/battle/ending/EndBattleScreen.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/ModeData.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Timers.h"
#include "game/foundation/tools/WhenReady.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/player/Claims.h"
#include "game/player/records/RoomPlayerFlags.h"
#include "game/rendering/GraphicsManager.h"
#include "game/session/ConnectionSceneCanvas.h"
#include "game/session/IConnectionController.h"
#include "game/session/match/IMatchController.h"

namespace game {
namespace {

GameModeType Mode() { return FindController<IConnectionController>()->RoomGameMode(); }
Team MyTeam() { return PlayerTeamExtention::GetTeam(Room::Current().Me()); }

// Whether what players gain counts for their team's score. In the other modes only the rules set that score.
bool IsWonByPoints(GameModeType mode) {
  return mode != GameModeType::TeamCAC && mode != GameModeType::TeamWagonCapture;
}

bool IsMe(const PlayerModel& player) { return player.IsLocal && player.IsPlayer; }

template <class Wanted> Ref<IGamePlayerController> Find(const std::vector<Ref<PlayerModel>>& players, Wanted wanted) {
  const auto found = std::ranges::find_if(players, wanted);
  return found == players.end() ? nullptr : (*found)->Controller;
}

PlayerInitializationData DescribeMe() {
  IIoC& services = TheGame::ioc();
  const PlayerState& profile = services.getClass<IGameModel>()->Player();
  const auto equipment = services.getClass<IPlayerEquipment>();
  const RoomPlayer& me = Room::Current().Me();
  return {.PlayerName = me.name,
          .UserId = me.userId,
          .sUserId = profile.Id(),
          .Team = std::string(EnumName(MyTeam())),
          .Weapons = {.MainWeapons = equipment->MainWeaponModels(),
                      .MeleeWeapon = MeleeWeaponModel("S1_Knife"),
                      .ActiveAbility = equipment->Ability().ToPhotonData()},
          .SkinConfiguration = profile.SkinConfiguration()};
}

// The hub of a battle's scene: brings this client's player in, and knows all players. The master counts teams' scores.
class BattleSceneController final : public BaseGameObject,
                                    public IBattleSceneController,
                                    public NetCalls,
                                    public NetState {
 public:
  game::SceneType SceneType() const override { return game::SceneType::BattleScene; }
  Ref<Camera> MainCamera() const override { return m_myPlayer ? m_myPlayer->MainCamera : nullptr; }
  const PlayerContainer& PlayerPreset() const override { return *m_playerPreset; }
  const ComboContainer& GetComboInfo() const override { return *m_comboPreset; }

  Ref<PlayerModel> MyPlayer() const override { return m_myPlayer; }

  std::vector<Ref<PlayerModel>> AllPlayerModels() const override {
    std::vector<Ref<PlayerModel>> players = m_players;
    // m_players still has players who left after the battle's end, or are leaving in this frame.
    std::erase_if(players, [](const auto& player) { return !player || player->Controller->Object().IsEnding(); });
    return players;
  }

  std::vector<Ref<PlayerModel>> OtherPlayerModels() const override {
    std::vector<Ref<PlayerModel>> players = AllPlayerModels();
    std::erase_if(players, [](const auto& player) { return IsMe(*player); });
    return players;
  }

  std::vector<Ref<PlayerModel>> EnemyModels() const override {
    std::vector<Ref<PlayerModel>> players = OtherPlayerModels();
    if (HasTeams()) {
      std::erase_if(players, [](const auto& player) { return player->Team == MyTeam(); });
    }
    return players;
  }

  std::vector<Ref<PlayerModel>> FriendModels() const override {
    if (!HasTeams()) return {};
    std::vector<Ref<PlayerModel>> players = AllPlayerModels();
    std::erase_if(players, [](const auto& player) { return !IsMe(*player) && player->Team != MyTeam(); });
    return players;
  }

  Ref<IGamePlayerController> GetPlayerByID(std::string_view id) const override {
    return Find(AllPlayerModels(), [id](const auto& player) { return !player->IsPlayer && player->ID == id; });
  }

  Ref<IGamePlayerController> GetPlayerByPhoton(Actor actor) const override {
    return Find(AllPlayerModels(), [actor](const auto& player) {
      return player->IsPlayer && player->PhotonView && player->PhotonView->Owner() == actor;
    });
  }

  void OnTeamSelectedForLocalPlayer(Delegate<> then) override { m_teamSelected.Ask(std::move(then)); }

  void RequestLocalPlayerTeam() override {
    const std::optional<Team> team = TeamFromServer();
    if (!team) return;
    PlayerTeamExtention::SetTeam(*team);
    PlayerInfoChanged.Raise();
    m_teamSelected.SetReady();
  }

  void AddNewPlayer(PlayerModel& player) override {
    m_players.push_back(player);
    if (IsMe(player)) m_myPlayer = player;
    if (const Ref<IPointsController> points = player.Controller->PointsController()) {
      points->StatInfo().PlayerModel = player;  // else the row would have no name until all components are ready
      m_stats.push_back(points->StatInfo());
      points->FieldsChanged += {this, &BattleSceneController::OnScorePlayerChanged};
    }
    OnScorePlayerChanged();
  }

  // Players who leave after the battle's end stay in the score table.
  void RemovePlayer(PlayerModel& player) override {
    const auto mode = FindController<IBattleModeController>();
    if (mode && mode->IsEndBattle()) return;
    std::erase(m_players, Ref(player));
    std::erase_if(m_stats, [&](const Ref<StatPlayer>& row) { return !row || row->PlayerModel == Ref(player); });
    OnScorePlayerChanged();
  }

  void RespawnPlayer(PlayerModel& player) override {
    m_initialized.Ask([this, player = Ref(player)] {
      const Ref<RespawnController> place = player ? ChoosePlace(*player) : nullptr;
      if (place) Place(*player, *place);
    });
  }

  void RespawnPlayer(PlayerModel& player, int spawnIndex) override {
    const auto places = FindController<RespawnsCollection>();
    const auto index = static_cast<std::size_t>(spawnIndex);
    if (!places || index >= places->All().size()) return;
    const RespawnController& place = *places->All()[index];
    if (!place.Has(*player.PlayerTransform)) Place(player, place);  // who stands there already must not be turned
  }

  std::vector<Ref<StatPlayer>> PlayersStats() const override {
    std::vector<Ref<StatPlayer>> stats = m_stats;
    std::erase(stats, nullptr);
    return stats;
  }

  int TeamScore(Team team) const override { return m_scores[static_cast<std::size_t>(team)]; }
  int FriendScore() const override { return TeamScore(MyTeam()); }

  int EnemyScore() const override {
    if (MyTeam() == Team::none) return 0;
    return TeamScore(MyTeam() == Team::red ? Team::blue : Team::red);
  }

  // The master counts the gain. The other clients note it with its time: if the master vanishes before it has counted
  // the gain, the next one does. The master's own gains, too, go by way of the server: after its game has hung, it
  // learns only later that another client leads.
  void AddTeamScore(Team team, int amount) override {
    if (!IsWonByPoints(Mode())) return;
    Object().Find<NetObject>()->Call<&BattleSceneController::AddTeamScoreRPC>(To::AllInOrder, team,
                                                                              static_cast<std::int16_t>(amount));
  }

  void SetTeamScore(Team team, int score) override {
    Object().Find<NetObject>()->Call<&BattleSceneController::SetTeamScoreRPC>(To::Master, team,
                                                                              static_cast<std::int16_t>(score));
  }

  void AddTeamScoreAll(Team team, int amount) override {
    Object().Find<NetObject>()->Call<&BattleSceneController::AddTeamScoreAllRPC>(To::All, team,
                                                                                 static_cast<std::int16_t>(amount));
  }

  void SetTeamScoreAll(Team team, int score) override {
    Object().Find<NetObject>()->Call<&BattleSceneController::SetTeamScoreAllRPC>(To::All, team,
                                                                                 static_cast<std::int16_t>(score));
  }

  int BattleFrameRateMean() const override {
    const int count = static_cast<int>(m_frameRates.size());
    return count == 0 ? 0 : std::accumulate(m_frameRates.begin(), m_frameRates.end(), 0) / count;
  }

  void ListCalls(Calls& calls) override {
    calls.On<From::Anybody, &BattleSceneController::AddTeamScoreRPC>();
    calls.On<From::Master, &BattleSceneController::SetTeamScoreRPC, &BattleSceneController::AddTeamScoreAllRPC,
             &BattleSceneController::SetTeamScoreAllRPC>();
  }

  void WriteState(ByteWriter& to) override { to.Put(TeamScore(Team::blue), TeamScore(Team::red), m_counted); }

  void ReadState(ByteReader& from) override {
    const int blue = from.Get<int>(), red = from.Get<int>();
    const std::array<int, 3> scores{0, red, blue};
    const auto counted = from.Get<double>();
    if (!from.Ok()) return;
    m_counted = counted;
    std::erase_if(m_uncounted, [counted](const Gain& gain) { return gain.time <= counted; });
    if (std::exchange(m_scores, scores) != scores) PlayerInfoChanged.Raise();
  }

  void OnCreate() override {
    m_ending = std::make_unique<EndBattlePresenter>();
    ControllersManager::Instance().AddController(this);
    Shaders::SetKeyword("_USECUSTOMFOV_ON", m_playerPreset->useCustomFov);
    Room::Current().MasterSwitched += {this, &BattleSceneController::TakeOver};
  }

  void OnStart() override {
    m_frameCounter.emplace(m_fpsMeanTime);
    StartRoutine(Begin());
  }

  void OnLateFrame() override {
    if (!m_initialized.IsReady()) return;
    m_frameCounter->Calculate();
    m_sinceFrameRate += Clock::FrameTime();
    if (m_sinceFrameRate < m_battleFpsMeanTime) return;
    m_sinceFrameRate = 0;
    m_frameRates.push_back(m_frameCounter->FrameMean());
  }

  void OnDestroy() override {
    ControllersManager::Instance().ResetEvents();
    PlayerTeamExtention::SetTeam(Team::none);
  }

  static void Fields(auto&& field) {
    using T = BattleSceneController;
    field(Names<&T::m_fpsMeanTime, &T::m_battleFpsMeanTime, &T::m_comboPreset, &T::m_playerPreset>);
  }

 private:
  struct Gain {
    Team team;
    std::int16_t amount;
    double time;  // when the server passed AddTeamScoreRPC on, by the room's clock
  };

  // Runs from the scene's first frame: brings this client's player in, and then keeps players from standing in each
  // other until the battle ends.
  Routine Begin() {
    constexpr double Patience = 10, Glance = 2;  // seconds
    co_await ChooseTeam();
    for (const double latest = Clock::Now() + Patience; !MayEnter() && Clock::Now() < latest; co_await nextFrame()) {
      if (!Room::Current().IsMaster() || FindController<IBattleModeController>()) continue;
      NetObject::Create("BattleModeController", Vec3(0), Quat(1, 0, 0, 0), {}, Owned::ByRoom);
    }
    if (!FindController<IBattleModeController>()) co_await GiveUp("Who leads the room makes no battle");
    co_await until([this, latest = Clock::Now() + Glance] { return AreOthersPlaced() || Clock::Now() > latest; });
    if (Room::Current().Now() != Room::State::Inside) co_return;  // the connection was lost meanwhile
    m_initialized.SetReady();
    CreatePlayer();
    co_await nextFrame();
    if (const Ref<GraphicsManager> graphics = GraphicsManager::Instance()) graphics->ShadowForAllPlayers = false;
    co_await StepAside();
  }

  // Until all others stand somewhere, this client doesn't know which places are free.
  bool AreOthersPlaced() const {
    return std::ranges::all_of(OtherPlayerModels(),
                               [](const auto& player) { return IsPlaced(*player) || player->Controller->IsDead(); });
  }

  // Two players may still have chosen the same place. Then one who can't be seen moves: a player behind the loading
  // picture, a bot before the battle begins, or somebody who comes back to life at this moment.
  Routine StepAside() {
    const auto mode = FindController<IBattleModeController>();
    const auto mayMove = [mode](const PlayerModel& player) {
      const bool isUnseen = player.IsPlayer ? bool(ConnectionSceneCanvas::Current()) : !mode->IsStartBattle();
      return player.PhotonView->IsMine() && (isUnseen || HasJustComeBack(player));
    };
    for (; mode && !mode->IsEndBattle(); co_await nextFrame()) {
      for (const Ref<PlayerModel>& player : AllPlayerModels()) {
        const auto place = mayMove(*player) ? ChooseToGiveWay(*player) : nullptr;
        if (place) Place(*player, *place);
      }
    }
  }

  // The server names everybody's team with the match. A player who isn't in that list could never enter, and is sent
  // away.
  Routine ChooseTeam() {
    constexpr double Patience = 10;
    const double latest = Clock::Now() + Patience;
    co_await until([this, latest] { return TeamFromServer() || Clock::Now() > latest; });
    RequestLocalPlayerTeam();
    if (!m_teamSelected.IsReady()) co_await GiveUp("The match has no team for this player");
  }

  // Waits for ever: the scene is about to end.
  static Routine GiveUp(std::string why) {
    CinderLog::LogError(why);
    FindController<IConnectionController>()->LeaveFailedMatch();
    co_await until([] { return false; });
  }

  std::optional<Team> TeamFromServer() const {
    const auto& teams = Matches().usersTeam();
    const auto mine = teams.find(Profile().Id());
    if (mine != teams.end()) return mine->second == "red" ? Team::red : Team::blue;
    // Developers enter their modes without a match.
    return IsForDevelopers(Mode()) ? std::optional(Team::blue) : std::nullopt;
  }

  // Every client but the master waits until there is somebody to fight against.
  bool MayEnter() const {
    if (!FindController<IBattleModeController>()) return false;
    if (Room::Current().IsMaster() || IsForDevelopers(Mode())) return true;
    if (!HasTeams()) return Room::Current().Players().size() > 1;
    return std::ranges::any_of(OtherPlayerModels(), [](const auto& player) { return player->Team != MyTeam(); });
  }

  void CreatePlayer() {
    const PlayerInitializationData me = DescribeMe();
    const PlayerCreationData creation{
        .Seed = Random::Shared().Below(100), .IsPlayer = true, .BaseBodyType = me.SkinConfiguration.Type};
    const auto object = NetObject::Create("PlayerRepresent", Vec3(0), Quat(1, 0, 0, 0), {creation.Serialize()});
    object->Find<IGamePlayerController>()->Init(me);
  }

  void Place(PlayerModel& player, const RespawnController& place) const {
    place.SpawnPlayer(*player.PlayerTransform, IsMe(player) ? player.CameraHolder : nullptr);
    if (const auto bot = player.PlayerTransform->Find<NavAgent>()) bot->ResetPath();  // the old path led from elsewhere
  }

  void OnScorePlayerChanged() {
    std::erase(m_stats, nullptr);
    std::ranges::stable_sort(m_stats, std::greater(), [](const Ref<StatPlayer>& row) {
      const Ref<NetObject> player = row->PlayerModel ? row->PlayerModel->PhotonView : nullptr;
      const int id = player ? player->netId : 0;  // orders equal rows alike on every client
      return std::pair(RankOf(row->points, row->kills, row->assists, row->deaths), -id);
    });
    for (std::size_t i = 0; i < m_stats.size(); ++i) m_stats[i]->position = static_cast<std::uint8_t>(i + 1);
    PlayerInfoChanged.Raise();
  }

  // Each client calls it for what its player has earned, the master also for bots and for held points.
  void AddTeamScoreRPC(Team team, std::int16_t amount, const Caller& caller) {
    const Ref<IGamePlayerController> player = GetPlayerByPhoton(caller.player);
    const bool isTheirs = player && player->CurrentPlayerModel()->Team == team;
    const int mostForKill = GetComboInfo().MostForKill();
    if (!caller.master && !(isTheirs && AdmitPoints(*player, amount, mostForKill))) return;
    const Gain gain{team, amount, caller.time};
    if (Room::Current().IsMaster()) return Count(gain);
    if (gain.time > m_counted) m_uncounted.push_back(gain);
  }

  void Count(const Gain& gain) {
    AddTeamScoreAllRPC(gain.team, gain.amount);
    m_counted = gain.time;
  }

  void AddTeamScoreAllRPC(Team team, std::int16_t amount) {
    constexpr int Most = 32767;
    SetTeamScoreAllRPC(team, static_cast<std::int16_t>(std::min(TeamScore(team) + amount, Most)));
  }

  // If this client is the new master, it counts the gains that the previous one hasn't counted. It also sends the
  // room's properties: until now its changes of them were for itself only.
  void TakeOver(RoomPlayer&) {
    Room& room = Room::Current();
    if (!room.IsMaster()) return;
    room.SetProperties(room.Settings().properties);
    for (const Gain& gain : std::exchange(m_uncounted, {})) Count(gain);
  }

  void SetTeamScoreRPC(Team team, std::int16_t score) {
    if (Room::Current().IsMaster()) SetTeamScoreAllRPC(team, score);
  }

  void SetTeamScoreAllRPC(Team team, std::int16_t score) {
    if (team == Team::none) return;
    m_scores[static_cast<std::size_t>(team)] = score;
    PlayerInfoChanged.Raise();
  }

  float m_fpsMeanTime = 3, m_battleFpsMeanTime = 10;  // seconds
  Ref<ComboContainer> m_comboPreset;
  Ref<PlayerContainer> m_playerPreset;

  WhenReady m_teamSelected, m_initialized;
  std::unique_ptr<EndBattlePresenter> m_ending;
  std::vector<Ref<PlayerModel>> m_players;  // in the order in which they came
  Ref<PlayerModel> m_myPlayer;
  std::vector<Ref<StatPlayer>> m_stats;  // best first
  std::array<int, 3> m_scores{};         // by team; Team::none always has 0
  double m_counted = 0;                  // the time of the last gain that m_scores includes
  std::vector<Gain> m_uncounted;         // gains that no master has counted yet, as far as this client knows

  std::optional<FrameCounter> m_frameCounter;
  float m_sinceFrameRate = 0;
  std::vector<int> m_frameRates;
};

const Registered<BattleSceneController> registered;

}  // namespace
}  // namespace game
