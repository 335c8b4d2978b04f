#pragma once
#include <string>

#include "game/gui/GuiController.h"

namespace engine {
struct Button;
class Image;
class Text;
}  // namespace engine

namespace game {

struct CurrentMatchInfo;

// Shows the match that the player waits for.
class MatchPendingInfoBase : public GuiController {
 public:
  virtual void UpdateInfo(const CurrentMatchInfo&) = 0;
};

// Says that a battle is being looked for, counts down to its start, and lets the player stop the search.
class MatchPendingScreen : public MatchPendingInfoBase {
 public:
  void UpdateInfo(const CurrentMatchInfo&) override;
  void OnStopPendingMatchButtonPressed();

  void Setup(game::DisplayMode) override;

  static void Fields(auto&& field) {
    using T = MatchPendingScreen;
    GuiController::Fields(field);
    field(Names<&T::m_pendingText, &T::m_startingText, &T::m_mainText, &T::m_battleTimerText, &T::m_pendingStopButton,
                &T::m_background, &T::m_placeText, &T::OnStopPendingMatchButtonPressed>);
  }

 private:
  void FitIn();

  std::string m_pendingText, m_startingText;  // keys of texts
  Ref<Text> m_mainText, m_battleTimerText, m_placeText;
  Ref<Button> m_pendingStopButton;
  Ref<Image> m_background;
};

}  // namespace game
