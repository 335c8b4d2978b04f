#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "game/foundation/events/EventParams.h"
#include "game/session/match/MatchRecords.h"

namespace game {

// The match one waits for. One at a time; the server decides.
class BattleMatchMaker : public Tracked {
 public:
  BattleMatchMaker();

  void TryStart();
  void TryStartCustom(std::string_view sceneName, std::string_view matchType, bool enableBot);
  void TryLeaveCurrentMatch();  // until the server agrees it stays

  bool Matching() const;
  const std::optional<game::CurrentMatchInfo>& CurrentMatchInfo() const { return m_info; }
  const std::optional<MatchStartData>& CurrentMatchStartData() const { return m_startData; }
  const std::map<std::string, std::string>& usersTeam() const { return m_usersTeam; }  // user id to team

  Event<const game::CurrentMatchInfo&> MatchPendingStarted, MatchInfoChanged;
  Event<> MatchStopped;
  Event<const MatchStartData&> StartRequest;   // make the room
  Event<const MatchStartData&> InviteRequest;  // join it
  Event<const game::MatchNewUser&> MatchNewUser;
  Event<const BotPackage&> MatchNewBot;
  Event<const std::string&> MatchDelBot;  // id

 private:
  bool MayStart() const;

  // What the server pushes.
  void OnStateUpdate(EventParams push);
  void OnCreateRoom(EventParams push) { Follow(push, StartRequest); }
  void OnInvite(EventParams push) { Follow(push, InviteRequest); }
  void Follow(EventParams push, const Event<const MatchStartData&>& request);
  void OnLeft(EventParams push);
  void OnNewUser(EventParams push);
  void OnNewBot(EventParams push);
  void OnDelBot(EventParams push);

  void OnPlayerCreated(EventParams event);
  void ReportQuit() const;

  std::optional<game::CurrentMatchInfo> m_info;
  std::optional<MatchStartData> m_startData;
  std::map<std::string, std::string> m_usersTeam;
  std::string m_lastFinished;  // id of a match
};

}  // namespace game
