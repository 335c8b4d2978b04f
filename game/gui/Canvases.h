#pragma once
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Canvas;
class UiRect;
}  // namespace engine

namespace game {

// The roots of the interface, each there once, from back to front. None while their scene isn't there.
struct CanvasBase : BaseGameObject {
  Ref<Canvas> CanvasObject() const;
  Ref<UiRect> CanvasRectTransform() const;
  Vec2 ReferenceResolution() const;
};

struct StaticCanvas : CanvasBase {  // screens and dialogs
  static Ref<StaticCanvas> Instance();
  void SetInputBlock(bool);
};
struct DynamicCanvas : CanvasBase {  // what follows things in the scene
  static Ref<DynamicCanvas> Instance();
  Ref<UiRect> PersistentContainer() const;
  Ref<UiRect> TemporaryContainer() const;
};
struct TopCanvas : CanvasBase {  // tooltips and pointing arrows
  static Ref<TopCanvas> Instance();
  static void Hide();
};

}  // namespace game
