#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include "engine/core/Event.h"
#include "game/session/MatchRecords.h"

namespace game {

// The match one waits for. One at a time; the server decides.
class BattleMatchMaker : public Tracked {
 public:
  void TryStart();
  void TryStartCustom(std::string_view sceneName, std::string_view matchType, bool enableBot);
  void TryLeaveCurrentMatch();  // until the server agrees it stays

  bool Matching() const;
  const std::optional<game::CurrentMatchInfo>& CurrentMatchInfo() const;
  const std::optional<MatchStartData>& CurrentMatchStartData() const;
  const std::map<std::string, std::string>& usersTeam() const;  // user id to team

  Event<const game::CurrentMatchInfo&> MatchPendingStarted, MatchInfoChanged;
  Event<> MatchStopped;
  Event<const MatchStartData&> StartRequest;   // make the room
  Event<const MatchStartData&> InviteRequest;  // join it
  Event<const game::MatchNewUser&> MatchNewUser;
  Event<const BotPackage&> MatchNewBot;
  Event<const std::string&> MatchDelBot;  // id
};

struct IMatchController {
  virtual ~IMatchController() = default;
  virtual BattleMatchMaker& Battle() = 0;
};

}  // namespace game
