// What all analytics events of a match tell: who plays it, where, and with what.
#include <algorithm>

#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/meta/weapons/IWeaponUpgrades.h"
#include "game/services/AnalyticsEvents.h"
#include "game/session/match/IMatchController.h"

namespace game {
namespace {

struct MatchPlayerData {
  std::string id, name;
  bool bot = false;
};

struct SlotData {
  std::string name;
  int level = 0;  // how many upgrades are opened
};
struct MatchWeaponsData {
  SlotData slot1, slot2;
};

std::string Describe(const std::vector<Ref<PlayerModel>>& players) {
  std::vector<MatchPlayerData> described;
  for (const Ref<PlayerModel>& player : players) {
    if (player && !player->IsLocal) described.push_back({player->ID, player->PlayerNickname, !player->IsPlayer});
  }
  return WriteJson(described);
}

SlotData Describe(const EquippedWeaponData& weapon) {
  return {weapon.ServerData.ResourceName(), static_cast<int>(OpenedUpgrades(weapon.ServerData.Id()))};
}

}  // namespace

void BaseMatchEvent::FillMatchData() {
  IIoC& services = TheGame::ioc();
  const PlayerState& player = services.getClass<IGameModel>()->Player();
  CharacterName = player.Name();
  MatchAbility = player.ActiveAbility();

  const BattleMatchMaker& match = services.getClass<IMatchController>()->Battle();
  if (const auto& info = match.CurrentMatchInfo()) {
    MatchID = info->GUID;
  } else {
    CinderLog::LogError("CurrentMatchInfo == null");
  }
  if (const auto& start = match.CurrentMatchStartData()) {
    MatchType = EnumName(start->GameModeType);
    MatchMap = start->SceneName;
  } else {
    CinderLog::LogError("CurrentMatchStartData == null");
  }

  const auto battle = FindController<IBattleSceneController>();
  if (!battle) {
    CinderLog::LogError(
        "Unable to serialize match players: {0} component not exists in current scene. (Will serialize empty array)",
        NameOf<IBattleSceneController>());
  }
  MatchAllies = Describe(battle ? battle->FriendModels() : std::vector<Ref<PlayerModel>>());
  MatchOpponents = Describe(battle ? battle->EnemyModels() : std::vector<Ref<PlayerModel>>());

  const auto& weapons = services.getClass<IPlayerEquipment>()->MainWeapons();
  MatchWeapons = WriteJson(MatchWeaponsData{Describe(weapons[0]), Describe(weapons[1])});
}

}  // namespace game
