#pragma once
#include "game/battle/BattleFinishedData.h"
#include "game/gui/GuiController.h"

namespace engine {
class Image;
class Text;
struct Sprite;
}  // namespace engine

namespace game {

struct BattleFinished;
struct MatchReward;

// Over the end of a battle: who has won. Stays until the winners' scene and the reward are there.
class EndBattleScreen final : public GuiController {
 public:
  void Init(const BattleFinishedData& result);
  void Close() override;  // and all other views

  static void Fields(auto&& field) {
    using T = EndBattleScreen;
    GuiController::Fields(field);
    field(Names<&T::m_waitTime, &T::m_backgroundAppearanceTime, &T::m_backgroundImage, &T::m_iconImage,
                &T::m_resultText, &T::m_placeText, &T::m_winIcon, &T::m_failIcon, &T::m_drawSprite>);
  }

 private:
  Routine GoOn();
  void MatchRewardObtained(const MatchReward& reward);

  float m_waitTime = 0, m_backgroundAppearanceTime = 1;  // seconds
  Ref<Image> m_backgroundImage, m_iconImage;
  Ref<Text> m_resultText, m_placeText;
  Ref<Sprite> m_winIcon, m_failIcon, m_drawSprite;
};

// Tells the server how the battle has ended, and shows it.
class EndBattlePresenter : public Tracked {
 public:
  EndBattlePresenter();

 private:
  void OnBattleFinished(const BattleFinished& battle);
};

}  // namespace game
