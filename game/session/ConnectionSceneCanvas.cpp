#include "game/session/ConnectionSceneCanvas.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "game/audio/AudioHelper.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/TheGame.h"
#include "game/gui/IBattleScreen.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/gui/widgets/effects/Animations.h"
#include "game/meta/IGameModel.h"
#include "game/session/IConnectionController.h"
#include "game/startup/IGameInitializer.h"
#include "game/startup/LoadingScene.h"

namespace game {
namespace {

constexpr float BarSpeed = 3;  // how fast the bar catches up with the progress: about 1 / seconds

struct State {
  Ref<ConnectionSceneCanvas> current;
  bool loadedFirtsTime = false;
};
Global<State> state;

}  // namespace

Ref<ConnectionSceneCanvas> ConnectionSceneCanvas::Current() { return state->current; }

void ConnectionSceneCanvas::OnCreate() {
  UICanvasGroupBase::OnCreate();
  m_loadinBarFillImage->SetFillAmount(0);
  const bool isFirst = !std::exchange(state->loadedFirtsTime, true);
  m_defaultLayout->SetAlpha(isFirst ? 0 : 1);
  m_logoLayout->SetAlpha(isFirst ? 1 : 0);
  // Closes all screens but dialogs at once: what their buttons need has gone with the previous scene.
  const Ref<IGuiManager> gui = TheGame::ioc().getClass<IGuiManager>();
  if (!gui || !SceneManagerHelper::IsSceneLoaded(LoadingScene::Name)) return;
  gui->CloseAll([](GuiControllerBase& view) { return !dynamic_cast<SimpleDialog*>(&view); }, false);
}

void ConnectionSceneCanvas::OnStart() {
  const Ref<ConnectionSceneCanvas> other = std::exchange(state->current, this);
  if (other && other->m_fading) {
    other->Object().Destroy();
  } else if (other) {
    state->current = other;
    return Object().Destroy();
  }
  m_connection = FindController<IConnectionController>();
  if (!SceneManagerHelper::IsSceneLoaded(LoadingScene::Name)) return;
  Scenes::KeepForever(Object());
  AudioHelper::unloadAllDynamicAudioGroups();
  LoadingScene::LoadingSceneUnloaded() += {this, &ConnectionSceneCanvas::OnLoadingSceneUnloaded};
}

void ConnectionSceneCanvas::OnFrame() {
  const Ref<IGuiManager> gui = TheGame::ioc().getClass<IGuiManager>();
  const bool isCovered = gui && gui->TryGet<SimpleDialog>();
  m_loadingScreen->SetAlpha(isCovered ? 0 : m_alpha);
  m_loadingScreen->blocksTouches = !isCovered;

  const IGameInitializer& start = Model().GameInitializer();
  if (m_connection) m_targetProgress = std::max(m_targetProgress, m_connection->CurrentConnectionProgress());
  const float progress = (start.LoadingProgress() + m_targetProgress) * 0.5f;
  const float shown = m_loadinBarFillImage->FillAmount();
  m_loadinBarFillImage->SetFillAmount(shown < progress ? Lerp(shown, progress, BarSpeed * Clock::FrameTime())
                                                       : progress);
  m_loadingText->SetAdditionalLoadingText(start.LoadingText());
}

void ConnectionSceneCanvas::OnLoadingSceneUnloaded() {
  LoadingScene::LoadingSceneUnloaded() -= {this, &ConnectionSceneCanvas::OnLoadingSceneUnloaded};
  m_loadingAnimator->SetTrigger("Stop");
  m_fading = StartRoutine(FadeOut());
}

Routine ConnectionSceneCanvas::FadeOut() {
  co_await realSeconds(m_turnOffCanvasDelay);
  for (float time = 0; time < 1; co_await nextFrame()) {
    time = std::min(time + Clock::FrameTime() * m_fadeSpeed, 1.0f);
    m_alpha = m_fadeCurve.At(time);
  }
  OnHidingCanvas.Raise();
  ShowBattleScreen();
  Object().Destroy();
}

void ConnectionSceneCanvas::ShowBattleScreen() {
  const Ref<IGuiManager> gui = TheGame::ioc().getClass<IGuiManager>();
  if (!gui || !SceneManagerHelper::IsSceneLoaded("BattleScene")) return;
  const auto show = [](Ref<IBattleScreen> screen) { screen->ScreenCanvas()->Enable(true); };
  gui->TryGet<IBattleScreen>(show, /*waitForController=*/true);
}

static const Registered<ConnectionSceneCanvas> registered;

}  // namespace game
