#pragma once
#include <memory>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Animator;
class Canvas;
class CanvasScaler;
class UiRect;
}  // namespace engine

namespace game {

// The roots of the interface, each there once, from back to front. None while their scene isn't there.
class CanvasBase : public BaseGameObject {
 public:
  Ref<engine::Canvas> CanvasObject() const;
  Ref<engine::UiRect> CanvasRectTransform() const;
  Rect CanvasRect() const;
  Vec2 LowerLeftOf(const engine::UiRect& elsewhere) const;  // its corner, in units of this canvas

  void OnCreate() override;  // with a scaler it survives every change of scenes
};

// Screens and dialogs.
class StaticCanvas : public CanvasBase {
 public:
  static Ref<StaticCanvas> Instance();
  // No widget below answers while a view opens or closes, nor as long as anybody keeps what this returns.
  [[nodiscard]] std::shared_ptr<const void> BlockInput();

  void OnCreate() override;
  void OnFrame() override;

 private:
  void OnPlayerInitedByServer();
  void OnLoadingFinished();
  void FindAnimators();
  bool IsBusy() const;

  std::weak_ptr<const void> m_inputBlock;
  std::vector<Ref<SceneObject>> m_views;  // active ones, when the animators were sought
  std::vector<Ref<engine::Animator>> m_animators;
};

// Tooltips.
class TopCanvas : public CanvasBase {
 public:
  static Ref<TopCanvas> Instance();

  void OnCreate() override;
};

}  // namespace game
