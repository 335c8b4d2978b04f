#include "engine/assets/Asset.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/buttons/ButtonsController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/Request.h"
#include "game/services/StatisticSystem.h"
#include "game/session/match/IMatchController.h"
#include "game/tutorial/ITutorialManager.h"

namespace game {
namespace {

constexpr int LastStep = static_cast<int>(TutorialStepNames::Battle4StartStep);

constexpr bool IsBattleStart(int step) { return step >= 2 && step % 2 == 0; }

// Asks the server for the next step when one of the first battles starts or ends. The new step comes with the profile.
class TutorialManager final : public Tracked, public ITutorialManager {
 public:
  TutorialManager(Ref<IGameModel> model, Ref<IMatchController> matches)
      : m_player(model->Player()), m_matches(matches->Battle()), m_currentTutorialStep(m_player->TutorialStep()) {
    m_player->Restored += {this, &TutorialManager::OnProfileRestored};
    m_matches->MatchInfoChanged += {this, &TutorialManager::PointTheWay};
    m_matches->MatchStopped += {this, &TutorialManager::PointTheWay};
    Broadcaster::On<BattleStarted>() += {this, &TutorialManager::OnBattleStarted};
    Broadcaster::On<BattleFinished>() += {this, &TutorialManager::OnBattleFinished};
    PointTheWay();
  }

  bool TryIncreaseTutorialStep() override {
    if (m_currentTutorialStep >= LastStep) return false;
    ClientServerController::Request().Player_Update(ClientServerCommands::tutor_step, m_currentTutorialStep + 1);
    return true;
  }

 private:
  void OnBattleStarted(const BattleStarted& battle) {
    const bool isForDevelopers = static_cast<int>(battle.mode) < 0;
    if (!isForDevelopers && IsBattleStart(m_currentTutorialStep + 1)) TryIncreaseTutorialStep();
  }
  void OnBattleFinished() {
    if (IsBattleStart(m_currentTutorialStep)) TryIncreaseTutorialStep();
  }

  void OnProfileRestored() {
    const int step = m_player->TutorialStep();
    if (std::exchange(m_currentTutorialStep, step) == step) return;
    PointTheWay();
    if (step < 1 || step > LastStep) return CinderLog::LogError("Wrong Tutorial Step: {0}", step);
    if (step == 1) return Report<CharacterEditTutorialStepEvent>();
    IsBattleStart(step) ? Report<BattleStartTutorialStepEvent>() : Report<BattleFinishTutorialStepEvent>();
  }
  // An arrow shows a new player what to press: first the field for the name, then each button that leads to a battle.
  // There is no arrow during the wait for a battle, and none after the last step.
  void PointTheWay() {
    ButtonsController& buttons = ButtonsController::Instance();
    buttons.ClearCurrentSetups();
    if (m_currentTutorialStep >= LastStep || m_matches->Matching()) return;
    buttons.SetArrowPrefab(*Resources::Load<SceneObject>("Gui/Parts/TutorialArrow"), 0);
    if (m_currentTutorialStep > 0 || m_hasNamed) {
      // While the player can still choose a face, an arrow above the button would cover some of the faces.
      const bool isAtFaces = m_hasBegunNew && m_currentTutorialStep < 2;
      const ArrowTarget side = isAtFaces ? ArrowTarget::Left : ArrowTarget::Top;
      return buttons.AddButtonArrow("battle", side, {.inScene = true, .consumable = false});
    }
    buttons.AddButtonArrow("name", ArrowTarget::Left, {.inScene = true});
    buttons.AddButtonListener("name", {this, &TutorialManager::OnNaming});
  }
  void OnNaming() {
    if (!std::exchange(m_hasNamed, true)) PointTheWay();
  }

  template <class StepEvent> void Report() const {
    std::optional<StepEvent> event = StatisticSystem::CreateEvent<StepEvent>();
    if (!event) return;
    event->TutorialStep = m_currentTutorialStep;
    StatisticSystem::SendEvent(*event);
  }

  const Ref<PlayerState> m_player;
  const Ref<BattleMatchMaker> m_matches;
  int m_currentTutorialStep;
  const bool m_hasBegunNew = m_currentTutorialStep == 0;  // true: the player was new when the game started
  bool m_hasNamed = false;
};

}  // namespace

void TutorialManagerInit(IIoC& ioc) { ioc.Register<ITutorialManager, TutorialManager, IGameModel, IMatchController>(); }

}  // namespace game
