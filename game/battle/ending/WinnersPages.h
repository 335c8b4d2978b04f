#pragma once
#include <vector>

#include "game/battle/ending/EndBattleTables.h"
#include "game/gui/UICanvasGroupBase.h"

namespace engine {
class Light;
class Renderer;
class Text;
struct TextureImage;
}  // namespace engine

namespace game {

class EndBattleScreenPlayer;
class EndBattlePlayerInfoView;

// The page with the tables, and the way to the reward.
class EndBattleScreenTableController final : public UICanvasGroupBase {
 public:
  void ActivateTable();
  void OnRewardButtonPressed();

  void OnCreate() override;
  void OnStart() override;
  static void Fields(auto&& field) {
    using T = EndBattleScreenTableController;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_bestPlayersBy, &T::m_avatars, &T::m_medals, &T::m_everybody, &T::m_teams, &T::m_tweeningRects,
                &T::m_directionalLights, &T::m_rewardButton, &T::OnRewardButtonPressed>);
  }

 private:
  std::vector<Ref<EndBattleBestPlayerBy>> m_bestPlayersBy;
  Ref<AvatarContainer> m_avatars;
  Ref<UIMedalContainer> m_medals;
  Ref<EndBattleAbstractTable> m_everybody, m_teams, m_table;  // the last: which is shown; none: there was no battle
  std::vector<TweeningRectData> m_tweeningRects;
  std::vector<Ref<engine::Light>> m_directionalLights;
  Ref<SceneObject> m_rewardButton;
};

// The winners and their names; a tap goes on to the tables. Nobody has won: the tables at once.
class EndBattleScreenAnnotationController final : public UICanvasGroupBase {
 public:
  void OnClick();

  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;
  static void Fields(auto&& field) {
    using T = EndBattleScreenAnnotationController;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_playerAnnotation, &T::m_nextScreenDelay, &T::m_nextScreen, &T::m_pressToContinueText>);
    field(Names<&T::m_winnersRenderer>, Optional);
    field(Names<&T::m_blurScreen, &T::m_blurImage, &T::OnClick>);
  }

 private:
  enum class State { Appearing, Waiting, Leaving, Left };

  void AddLabel(EndBattleScreenPlayer& player);
  void Leave();
  void Hurry();
  void ShowTable();
  void TakeBlurredPicture();

  Ref<EndBattlePlayerInfoView> m_playerAnnotation;
  float m_nextScreenDelay = 0.5f;  // seconds
  Ref<UICanvasGroupBase> m_nextScreen, m_blurScreen;
  Ref<Text> m_pressToContinueText;
  Ref<engine::Renderer> m_winnersRenderer;
  Ref<TextureImage> m_blurImage;
  Ref<Texture> m_blurred;  // made here
  State m_state = State::Appearing;
};

}  // namespace game
