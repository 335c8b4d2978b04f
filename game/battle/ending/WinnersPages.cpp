#include "game/battle/ending/WinnersPages.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/battle/EndBattleScene.h"
#include "game/battle/ending/EndBattlePlayerInfoView.h"
#include "game/battle/ending/EndBattleScreenPlayer.h"
#include "game/data/GameModes.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "game/screens/RewardScreen.h"

namespace game {

void EndBattleScreenTableController::OnCreate() {
  UICanvasGroupBase::OnCreate();
  for (const TweeningRectData& rect : m_tweeningRects) rect.m_Rect->Object().SetActive(false);
}

void EndBattleScreenTableController::OnStart() {
  SetVisible(false);
  const Ref<BattleFinishedData> data = EndBattleScene::LastBattleFinishedData();
  if (!data) return;
  for (const auto& best : m_bestPlayersBy) best->Setup(*data, *m_avatars, *m_medals);
  m_table = HasTeams(data->Mode) ? m_teams : m_everybody;
  m_table->Init(data, m_avatars);
}

void EndBattleScreenTableController::ActivateTable() {
  if (m_table) m_table->Activate();
  for (const TweeningRectData& rect : m_tweeningRects) StartRoutine(SlideIn(rect));
}

void EndBattleScreenTableController::OnRewardButtonPressed() {
  for (const Ref<engine::Light>& light : m_directionalLights) light->Enable(false);
  m_rewardButton->SetActive(false);
  Object().SetActive(false);
  Gui().Show<RewardScreen>(DisplayMode::DialogAddFront);
}

void EndBattleScreenAnnotationController::OnCreate() {
  UICanvasGroupBase::OnCreate();
  m_pressToContinueText->Enable(false);
  using Winners = EndBattleScreenPlayerCollection;
  ControllersManager::Instance().GetControllerOrWait<Winners>(
      {this, [this](Ref<Winners> winners) {
         winners->PlayerInitialized += {this, &EndBattleScreenAnnotationController::AddLabel};
       }});
}

void EndBattleScreenAnnotationController::OnDestroy() {
  if (m_blurred) m_blurred->Destroy();
}

void EndBattleScreenAnnotationController::AddLabel(EndBattleScreenPlayer& player) {
  SceneObject& label = SceneObject::Copy(m_playerAnnotation->Object(), {.parent = Object()});
  label.Find<EndBattlePlayerInfoView>()->Init(player);
}

void EndBattleScreenAnnotationController::OnStart() {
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

void EndBattleScreenAnnotationController::OnClick() {
  if (m_state == State::Waiting) return Leave();
  if (m_state == State::Leaving) Hurry();
}

void EndBattleScreenAnnotationController::Leave() {
  m_state = State::Leaving;
  TakeBlurredPicture();
  CrossFadeAlpha(0, 4, 0, TransitionType::Lerp);
  m_blurScreen->CrossFadeAlpha(1, 4, 0, [this] {
    m_nextScreen->CrossFadeAlpha(1, 5, m_nextScreenDelay);
    ShowTable();
  });
}

void EndBattleScreenAnnotationController::Hurry() {
  for (const Ref<UICanvasGroupBase>& page : {m_blurScreen, m_nextScreen}) {
    page->StopRoutines();
    page->SetVisible(true);
  }
  StopRoutines();
  SetVisible(false);
  ShowTable();
}

void EndBattleScreenAnnotationController::ShowTable() {
  m_state = State::Left;
  Group()->blocksTouches = false;
  m_nextScreen->Group()->blocksTouches = true;
  dynamic_cast<EndBattleScreenTableController&>(*m_nextScreen).ActivateTable();
}

void EndBattleScreenAnnotationController::TakeBlurredPicture() {
  const Device& device = Device::Current();
  m_blurred = Texture::Create({.width = device.screenWidth / 4, .height = device.screenHeight / 4});
  m_blurImage->texture = m_blurred;
  if (const auto pipeline = CinderPipelineAsset::Current()) pipeline->EnqueueDOF(m_blurred);
}

static const Registered<EndBattleScreenTableController> registeredTable;
static const Registered<EndBattleScreenAnnotationController> registered;

}  // namespace game
