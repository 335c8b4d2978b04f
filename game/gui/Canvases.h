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

// Base of the interface's canvases: StaticCanvas is at the back, then comes DynamicCanvas, and TopCanvas is in front.
class CanvasBase : public BaseGameObject {
 public:
  Ref<engine::Canvas> CanvasObject() const;
  Ref<engine::UiRect> CanvasRectTransform() const;
  Rect CanvasRect() const;
  Vec2 LowerLeftOf(const engine::UiRect& elsewhere) const;  // lower left corner of `elsewhere`, in units of this canvas
  Vec2 ReferenceResolution() const;

  void OnCreate() override;  // the canvas outlives its scene
};

// A canvas that exists once. Instance() is null until its scene is loaded.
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

// The canvas of screens and dialogs.
class StaticCanvas : public SingleCanvas<StaticCanvas> {
 public:
  // Widgets of this canvas ignore touches as long as anybody keeps what this returns, and while a view opens or closes.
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
  std::vector<Ref<engine::Animator>> m_animators;  // found anew when an object of this canvas has changed
};

// The canvas of marks that follow things in the scene.
class DynamicCanvas : public SingleCanvas<DynamicCanvas> {
 public:
  Ref<engine::UiRect> PersistentContainer, TemporaryContainer, GlobalPersistentContainer, GlobalTemporaryContainer,
      ClanGlobalPersistentContainer, NpcChainGlobalPersistentContainer;

  void SetCanvasesEnabled(bool enabled);  // except in PersistentContainer and TemporaryContainer
  static void CanvasSetEnabled(SceneObject&, bool enabled);

  static void Fields(auto&& field) {
    using T = DynamicCanvas;
    field(
        Names<&T::PersistentContainer, &T::TemporaryContainer, &T::GlobalPersistentContainer,
              &T::GlobalTemporaryContainer, &T::ClanGlobalPersistentContainer, &T::NpcChainGlobalPersistentContainer>);
  }
};

// The canvas of tooltips, and of arrows that point at buttons.
class TopCanvas : public SingleCanvas<TopCanvas> {
 public:
  static void Hide();
};

// A canvas beside a person in the scene; there may be many.
class NpcCanvas : public CanvasBase {
 public:
  static std::vector<Ref<NpcCanvas>> GetActiveInstances();
};

}  // namespace game
