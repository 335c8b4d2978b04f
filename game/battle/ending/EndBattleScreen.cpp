#include "game/battle/ending/EndBattleScreen.h"

#include "engine/core/Engine.h"
#include "engine/core/PlainText.h"
#include "engine/input/Input.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/BattleFinishedData.h"
#include "game/battle/EndBattleScene.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/GuiController.h"
#include "game/meta/server/Request.h"

namespace game {
namespace {

// Shows who has won, until the winners' scene is loaded and the server has sent the reward.
class EndBattleScreen final : public GuiController {
 public:
  void Init(const BattleFinishedData& result) {
    const Ref<Sprite> icons[] = {m_winIcon, m_failIcon, m_drawSprite};
    Input::Current().cursorLocked = false;
    m_iconImage->sprite = icons[static_cast<std::size_t>(result.Result)];
    m_resultText->text = Locale::TryGet("match_result_" + ToLower(EnumName(result.Result)));
    m_placeText->text = result.PlaceInWords();
    m_backgroundImage->FadeAlpha(0, 0);
    EndBattleScene::StartLoading({this, &EndBattleScreen::Close});
    StartRoutine(GoOn());
  }

  // Closes all other views, too.
  void Close() override {
    GuiController::Close();
    GuiManager().CloseAll();
  }

  static void Fields(auto&& field) {
    using T = EndBattleScreen;
    GuiController::Fields(field);
    field(Names<&T::m_waitTime, &T::m_backgroundAppearanceTime, &T::m_backgroundImage, &T::m_iconImage,
                &T::m_resultText, &T::m_placeText, &T::m_winIcon, &T::m_failIcon, &T::m_drawSprite>);
  }

 private:
  // Goes on without a reward if the server doesn't answer for ten seconds.
  Routine GoOn() {
    constexpr double Patience = 10;
    co_await seconds(m_waitTime);
    const double latest = Clock::Now() + Patience;
    co_await until([latest] {
      const Ref<BattleFinishedData> result = EndBattleScene::LastBattleFinishedData();
      return EndBattleScene::Ready() && ((result && result->MatchReward) || Clock::Now() > latest);
    });
    m_backgroundImage->FadeAlpha(1, m_backgroundAppearanceTime);
    co_await realSeconds(m_backgroundAppearanceTime);
    EndBattleScene::Activate();
  }

  float m_waitTime = 0, m_backgroundAppearanceTime = 1;  // seconds
  Ref<Image> m_backgroundImage, m_iconImage;
  Ref<Text> m_resultText, m_placeText;
  Ref<Sprite> m_winIcon, m_failIcon, m_drawSprite;
};

const Registered<EndBattleScreen> registered;

}  // namespace

EndBattlePresenter::EndBattlePresenter() {
  Broadcaster::On<BattleFinished>() += {this, &EndBattlePresenter::OnBattleFinished};
}

void EndBattlePresenter::OnBattleFinished(const BattleFinished& battle) {
  ClientServerController::Request().Battle_Result(BattleResultMetaServer(*battle.result));
  const auto gui = TheGame::ioc().getClass<IGuiManager>();
  gui->CloseAllDialogs();  // like the one that asks whether to leave the battle
  gui->Show<EndBattleScreen>(DisplayMode::Screen)->Init(*battle.result);
}

}  // namespace game
