#include "game/startup/LoadingScene.h"

#include "engine/core/Engine.h"
#include "engine/core/Scene.h"
#include "game/foundation/GameObjectExtensions.h"

namespace game {
namespace {

struct State {
  std::function<void()> there;
  Event<> unloaded;
  Event<const Scene&> otherActivated, nextActivation;
};
Global<State> state;

bool IsOpen() { return SceneManagerHelper::IsSceneLoaded(LoadingScene::Name); }

void RunPending() {
  // A copy, since `there` may ask for the loading scene again.
  if (const std::function<void()> there = state->there) there();
}

}  // namespace

void LoadingScene::Init() {
  Scenes::Loaded() += [](const Scene& scene, LoadMode mode) {
    if (IsOpen()) return RunPending();
    if (mode == LoadMode::Additive) return;
    OtherSceneActivated().Raise(scene);
    NextOtherSceneActivation().Raise(scene);
    NextOtherSceneActivation().Clear();
  };
  Scenes::Unloaded() += [](const Scene& scene) {
    if (scene.name == Name) state->unloaded.Raise();
  };
}

void LoadingScene::LoadIfNeed(std::function<void()> there) {
  state->there = std::move(there);
  if (IsOpen()) {
    RunPending();
  } else {
    Scenes::Load(Name);
  }
}

Event<>& LoadingScene::LoadingSceneUnloaded() { return state->unloaded; }
Event<const Scene&>& LoadingScene::OtherSceneActivated() { return state->otherActivated; }
Event<const Scene&>& LoadingScene::NextOtherSceneActivation() { return state->nextActivation; }

}  // namespace game
