#include "game/foundation/ServiceTables.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/session/match/IMatchController.h"

namespace game {
namespace {

class MatchController final : public Tracked, public IMatchController {
 public:
  MatchController() { Broadcaster::Raise(BattleMatchMakerCreated{*this}); }
  BattleMatchMaker& Battle() override { return m_battle; }

 private:
  BattleMatchMaker m_battle;
};

}  // namespace

void MatchControllerInit(IIoC& services) { services.Register<IMatchController, MatchController>(); }

}  // namespace game
