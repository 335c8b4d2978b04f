#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

class UiRect;

// A surface for UI objects. Canvases may stand within others; the outermost is the root, and covers the screen unless
// its mode is World. While a canvas is disabled, nothing below it is drawn or touched, but objects, routines and layout
// go on.
class Canvas : public Component {
 public:
  enum class Mode { Overlay, World };  // for root canvases; World: it stands in the scene, and can't be touched
  Mode mode = Mode::Overlay;
  bool overrideSorting = false;  // true: a canvas within another is sorted for itself, by sortingOrder
  int sortingOrder = 0;          // higher is in front
  bool takesTouches = true;

  Canvas& RootCanvas() const;
  Rect PixelRect() const;   // of the root
  void FitScreen();         // a root does this by itself before each layout
  static void LayoutNow();  // lays out all canvases within the call

  static void Fields(auto&& field) {
    field(Names<&Canvas::mode, &Canvas::overrideSorting, &Canvas::sortingOrder, &Canvas::takesTouches>);
  }

  void OnCreate() override;

 private:
  friend class UiFrame;
  // For a root canvas: what layout, upkeep and drawing visit. Found anew when something below comes, goes, or is
  // switched on or off.
  std::uint64_t m_knownVersion = 0;
  std::vector<Ref<UiRect>> m_placing, m_keeping;
  std::vector<Ref<Canvas>> m_canvases;
};

// Scales the canvas on the same object to the screen; without a scaler a canvas unit is a pixel. On screens wider than
// 20:9 the canvas gets wider, but no lower.
class CanvasScaler : public Component {
 public:
  enum class Mode { ConstantSize, WithScreen };
  Mode mode = Mode::WithScreen;
  Vec2 referenceResolution{1920, 1080};
  float match = 0.5f;  // scale = (width ratio)^(1 − match) × (height ratio)^match

  float Scale(Vec2 screen) const;

  static void Fields(auto&& field) {
    field(Names<&CanvasScaler::mode, &CanvasScaler::referenceResolution, &CanvasScaler::match>);
  }
};

// Fades everything below it, and decides whether that can be pressed. Groups above it count, too.
class CanvasGroup : public Component {
 public:
  float Alpha() const { return m_alpha; }
  void SetAlpha(float alpha);  // kept within 0..1; groups above multiply it; at 0 touches still arrive
  bool interactable = true;    // false: clicks and widgets below it do nothing; lists still scroll
  bool dimsWidgets = true;     // false: widgets below don't show that they aren't interactable
  bool blocksTouches = true;   // false: touches go through everything below

  static void Fields(auto&& field) {
    field(Names<&CanvasGroup::m_alpha>, &CanvasGroup::KeepInRange);
    field(Names<&CanvasGroup::interactable, &CanvasGroup::dimsWidgets, &CanvasGroup::blocksTouches>);
  }

 private:
  void KeepInRange() { SetAlpha(m_alpha); }
  float m_alpha = 1;
};

// Whether a CanvasGroup at or above the object isn't interactable. `counts`, if given, tells which groups count.
bool IsBlocked(const SceneObject& object, bool (*counts)(const CanvasGroup&) = nullptr);

}  // namespace engine
