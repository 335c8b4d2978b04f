#pragma once
#include <deque>
#include <map>
#include <string>
#include <vector>

#include "game/bots/BotPath.h"
#include "game/data/players/BotContainers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/meta/PlayerModel.h"
#include "game/player/records/PlayerData.h"
#include "game/session/match/MatchRecords.h"

namespace game {

struct IGamePlayerController;
struct PlayerCreated;

// Adds and removes a battle's bots as the meta server says, and knows the paths that they may walk. Only the master's
// BotPool creates and removes bots, for everybody. FindController finds it.
class BotPool final : public BaseGameObject {
 public:
  const BotPath* GetBotPath(Vec3 place) const;  // the path that begins nearest; null: the map has none
  BotConfigModel ConfigFor(const PlayerInitializationData& bot) const;
  void DestroyBot(IGamePlayerController& bot);

  // Who plays in a team: people by their number in the room, bots by their id, and ids that developers have reserved.
  std::vector<int> PlayerIdsPerTeam(Team team) const;
  void CreateBotFromCheatPanel();  // reserves an id in the smaller team, but no bot comes for it

  void OnCreate() override;
  void OnStart() override;
  static void Fields(auto&& field) { field(Names<&BotPool::m_botsConfigPreset>); }

 private:
  void NewBotAdded(const BotPackage& package);
  void OnDelBot(const MatchDelBot& bot);
  Routine AddBots();
  void OnPlayerCreated(const PlayerCreated& created);

  Ref<BotsConfigContainer> m_botsConfigPreset;
  std::vector<BotPath> m_paths;
  std::deque<BotPackage> m_botsData;  // bots that are still to come
  RoutineHandle m_addBot;
  int m_botCount = 0;  // bots that this client has added, less those that it removed
  std::multimap<Team, int> m_reservedIds;
};

}  // namespace game
