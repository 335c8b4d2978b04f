#include <algorithm>
#include <vector>

#include "engine/core/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/battle/EndBattleScene.h"
#include "game/battle/ending/EndBattleScreenPlayer.h"
#include "game/battle/ending/EndBattleTables.h"
#include "game/data/ModeData.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/UICanvasGroupBase.h"
#include "game/gui/widgets/Annotations.h"
#include "game/gui/widgets/effects/Animations.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "game/screens/RewardScreen.h"

namespace game {
namespace {

// The name above one of the winners.
class EndBattlePlayerInfoView final : public GenericAnnotation {
 public:
  void Init(const EndBattleScreenPlayer& player) {
    const BattleFinishedPlayer& data = player.Data();
    Object().SetSiblingIndex(0);
    Object().name = data.Name;
    m_nameText->text = data.Name;
    m_scoreText->SetNumber(data.Scores.at(ScoreType::Points));
    m_crownImage->Enable(data.Place == 1);
    SetCameraAndTarget(player.Object(), Camera::Main());
  }

  static void Fields(auto&& field) {
    using T = EndBattlePlayerInfoView;
    GenericAnnotation::Fields(field);
    field(Names<&T::m_nameText, &T::m_scoreText, &T::m_crownImage>);
  }

 private:
  Ref<engine::Text> m_nameText;
  Ref<SmoothNumberView> m_scoreText;
  Ref<engine::Image> m_crownImage;
};

// The page with the tables, and the way to the reward.
class EndBattleScreenTableController final : public UICanvasGroupBase {
 public:
  void ActivateTable() {
    if (m_table) m_table->Activate();
    for (const TweeningRectData& rect : m_tweeningRects) StartRoutine(SlideIn(rect));
  }

  void OnRewardButtonPressed() {
    for (const Ref<engine::Light>& light : m_directionalLights) light->Enable(false);
    m_rewardButton->SetActive(false);
    Object().SetActive(false);
    Gui().Show<RewardScreen>(DisplayMode::DialogAddFront);
  }

  void OnCreate() override {
    UICanvasGroupBase::OnCreate();
    for (const TweeningRectData& rect : m_tweeningRects) rect.m_Rect->Object().SetActive(false);
  }

  void OnStart() override {
    SetVisible(false);
    const Ref<BattleFinishedData> data = EndBattleScene::LastBattleFinishedData();
    if (!data) return;
    for (const auto& best : m_bestPlayersBy) best->Setup(*data, *m_avatars, *m_medals);
    m_table = HasTeams(data->Mode) ? m_teams : m_everybody;
    m_table->Init(data, m_avatars);
  }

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
  Ref<EndBattleAbstractTable> m_everybody, m_teams;
  Ref<EndBattleAbstractTable> m_table;  // the one of these two that is shown; null: there was no battle
  std::vector<TweeningRectData> m_tweeningRects;
  std::vector<Ref<engine::Light>> m_directionalLights;
  Ref<SceneObject> m_rewardButton;
};

// The winners and their names; a tap goes on to the tables. If nobody has won, the tables come at once.
class EndBattleScreenAnnotationController final : public UICanvasGroupBase {
 public:
  void OnClick() {
    if (m_state == State::Waiting) return Leave();
    if (m_state == State::Leaving) Hurry();
  }

  void OnCreate() override {
    UICanvasGroupBase::OnCreate();
    m_pressToContinueText->Enable(false);
    using Winners = EndBattleScreenPlayerCollection;
    ControllersManager::Instance().GetControllerOrWait<Winners>(By(this, [this](Ref<Winners> winners) {
      winners->PlayerInitialized += {this, &EndBattleScreenAnnotationController::AddLabel};
    }));
  }

  void OnStart() override {
    for (const Ref<UICanvasGroupBase>& page : {Ref<UICanvasGroupBase>(*this), m_blurScreen, m_nextScreen}) {
      page->SetVisible(false);
      page->Group()->blocksTouches = page == Ref<UICanvasGroupBase>(*this);
    }
    const Ref<BattleFinishedData> data = EndBattleScene::LastBattleFinishedData();
    if (!data) CinderLog::LogWarning("No 'BattleFinishedData' avaliable");
    if (data && data->Result != BattleFinishedData::MatchResult::Draw) {
      CrossFadeAlpha(1, 4, 0, [this] {
        m_pressToContinueText->Enable(true);
        m_state = State::Waiting;
      });
      return;
    }
    if (m_winnersRenderer) m_winnersRenderer->Enable(false);
    Leave();
  }

  void OnDestroy() override {
    if (m_blurred) m_blurred->Destroy();
  }

  static void Fields(auto&& field) {
    using T = EndBattleScreenAnnotationController;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_playerAnnotation, &T::m_nextScreenDelay, &T::m_nextScreen, &T::m_pressToContinueText>);
    field(Names<&T::m_winnersRenderer>, Optional);
    field(Names<&T::m_blurScreen, &T::m_blurImage, &T::OnClick>);
  }

 private:
  enum class State { Appearing, Waiting, Leaving, Left };

  void AddLabel(EndBattleScreenPlayer& player) {
    constexpr float UsualHeight = 1080;
    SceneObject& label = SceneObject::Copy(m_playerAnnotation->Object(), {.parent = Object()});
    // The winners grow with the screen's height, so labels must, too: their crowns belong over the heads.
    label.SetLocalScale(Vec3(RectOf(Object())->Size().y / UsualHeight));
    label.Find<EndBattlePlayerInfoView>()->Init(player);
  }

  void Leave() {
    m_state = State::Leaving;
    TakeBlurredPicture();
    CrossFadeAlpha(0, 4, 0, TransitionType::Lerp);
    m_blurScreen->CrossFadeAlpha(
        1, 4, 0, [this] { m_nextScreen->CrossFadeAlpha(1, 5, m_nextScreenDelay, [this] { ShowTable(); }); });
  }

  void Hurry() {
    for (const Ref<UICanvasGroupBase>& page : {m_blurScreen, m_nextScreen}) {
      page->StopRoutines();
      page->SetVisible(true);
    }
    StopRoutines();
    SetVisible(false);
    ShowTable();
  }

  void ShowTable() {
    m_state = State::Left;
    Group()->blocksTouches = false;
    m_nextScreen->Group()->blocksTouches = true;
    dynamic_cast<EndBattleScreenTableController&>(*m_nextScreen).ActivateTable();
  }

  void TakeBlurredPicture() {
    const Device& device = Device::Current();
    m_blurred = Texture::Create({.width = device.screenWidth / 4, .height = device.screenHeight / 4});
    m_blurImage->texture = m_blurred;
    if (const auto pipeline = CinderPipelineAsset::Current()) pipeline->EnqueueDOF(m_blurred);
  }

  Ref<EndBattlePlayerInfoView> m_playerAnnotation;
  float m_nextScreenDelay = 0.5f;  // seconds
  Ref<UICanvasGroupBase> m_nextScreen, m_blurScreen;
  Ref<Text> m_pressToContinueText;
  Ref<engine::Renderer> m_winnersRenderer;
  Ref<TextureImage> m_blurImage;
  Ref<Texture> m_blurred;  // created here, and so destroyed here
  State m_state = State::Appearing;
};

const Registered<EndBattleScreenTableController> registeredTable;
const Registered<EndBattleScreenAnnotationController> registered;
const Registered<EndBattlePlayerInfoView> label;

}  // namespace
}  // namespace game
