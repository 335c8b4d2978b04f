#pragma once
#include <memory>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Animator;
class Canvas;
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
  Vec2 ReferenceResolution() const;

  void OnCreate() override;  // with a scaler it survives every change of scenes
};

template <class T> class SingleCanvas : public CanvasBase {
 public:
  static Ref<T> Instance() { return s_instance; }
  void OnCreate() override {
    s_instance = static_cast<T*>(this);
    CanvasBase::OnCreate();
  }

 private:
  inline static Ref<T> s_instance;
};

// Screens and dialogs.
class StaticCanvas : public SingleCanvas<StaticCanvas> {
 public:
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
  std::uint64_t m_knownVersion = 0;
  std::vector<Ref<engine::Animator>> m_animators;  // found anew when anything below has changed
};

// What follows things in the scene.
class DynamicCanvas : public SingleCanvas<DynamicCanvas> {
 public:
  Ref<engine::UiRect> PersistentContainer, TemporaryContainer, GlobalPersistentContainer, GlobalTemporaryContainer,
      ClanGlobalPersistentContainer, NpcChainGlobalPersistentContainer;

  void SetCanvasesEnabled(bool enabled);  // but of what stands in the first two containers
  static void CanvasSetEnabled(SceneObject&, bool enabled);

  static void Fields(auto&& field) {
    using T = DynamicCanvas;
    field(
        Names<&T::PersistentContainer, &T::TemporaryContainer, &T::GlobalPersistentContainer,
              &T::GlobalTemporaryContainer, &T::ClanGlobalPersistentContainer, &T::NpcChainGlobalPersistentContainer>);
  }
};

// Tooltips and pointing arrows.
class TopCanvas : public SingleCanvas<TopCanvas> {
 public:
  static void Hide();
};

// Any number of them, beside people in the scene.
class NpcCanvas : public CanvasBase {
 public:
  static std::vector<Ref<NpcCanvas>> GetActiveInstances();
};

}  // namespace game
