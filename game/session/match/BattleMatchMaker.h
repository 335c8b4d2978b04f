#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "game/session/match/MatchRecords.h"

namespace game {

struct PlayerCreated;

// Asks the meta server for a match, and follows what it says of that match. There is one match at a time.
class BattleMatchMaker : public Tracked {
 public:
  BattleMatchMaker();

  void TryStart();
  void TryStartCustom(std::string_view sceneName, std::string_view matchType, bool enableBot);
  void TryAgain();              // repeats the last request for a match
  void TryLeaveCurrentMatch();  // asks the server; until it agrees, the match stays the current one

  bool Matching() const;
  const std::optional<game::CurrentMatchInfo>& CurrentMatchInfo() const { return m_info; }
  const std::optional<MatchStartData>& CurrentMatchStartData() const { return m_startData; }
  const std::map<std::string, std::string>& usersTeam() const { return m_usersTeam; }  // user id to team

  Event<const game::CurrentMatchInfo&> MatchPendingStarted, MatchInfoChanged;
  Event<> MatchStopped;
  Event<> MatchDestroyed;                      // the match ended before its battle began
  Event<const MatchStartData&> StartRequest;   // this client shall make the room
  Event<const MatchStartData&> InviteRequest;  // this client shall join the room

 private:
  void Ask(std::function<void()> request);

  void OnStateUpdate(const game::CurrentMatchInfo& info);
  void Follow(const MatchStartData& data, const Event<const MatchStartData&>& request);
  void OnLeft();
  void OnPlayerCreated(const PlayerCreated& created);
  void ReportPresence() const;
  void ReportQuit() const;

  std::optional<game::CurrentMatchInfo> m_info;
  std::optional<MatchStartData> m_startData;
  std::map<std::string, std::string> m_usersTeam;
  std::function<void()> m_request;  // the last request for a match, for TryAgain
  bool m_isLeaving = false;
  std::string m_lastFinished;  // id of the match that ended last
};

}  // namespace game
