#include "game/foundation/events/Bus.h"
#include "game/session/match/IMatchController.h"
#include "game/startup/ServiceTables.h"

namespace game {
namespace {

class MatchController final : public Tracked, public IMatchController {
 public:
  MatchController() { Bus::Raise(MatchControllerCreated{*this}); }
  BattleMatchMaker& Battle() override { return m_battle; }

 private:
  BattleMatchMaker m_battle;
};

}  // namespace

void MatchControllerInit(IIoC& services) { services.Register<IMatchController, MatchController>(); }

}  // namespace game
