#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

class UiRect;

// A surface for UI objects. The topmost one is the root, which covers the screen. While a canvas is disabled, nothing
// below it is drawn or touched, but objects, routines and layout go on.
class Canvas : public Component {
 public:
  enum class Mode { Overlay, World };  // for root canvases; World: cameras draw it like a thing, nobody can touch it
  Mode mode = Mode::Overlay;
  bool overrideSorting = false;  // of a canvas within another: true takes it out of that one's order
  int sortingOrder = 0;          // higher is in front
  bool takesTouches = true;

  Canvas& RootCanvas() const;
  Rect PixelRect() const;   // of the root
  void FitScreen();         // a root does this by itself before each layout
  static void LayoutNow();  // every canvas, at once

  static void Fields(auto&& field) {
    field(Names<&Canvas::mode, &Canvas::overrideSorting, &Canvas::sortingOrder, &Canvas::takesTouches>);
  }

  void OnCreate() override;

 private:
  friend class UiFrame;
  // For a root canvas: the rectangles that layout, upkeep and drawing visit, as long as nothing comes, goes or is
  // switched on or off.
  std::uint64_t m_knownVersion = 0;
  std::vector<Ref<UiRect>> m_placing, m_keeping;
  std::vector<Ref<Canvas>> m_canvases;
};

// Scales the canvas beside it to the screen; without it a unit is a pixel. On screens flatter than a phone's there is
// more room at the sides, not less above.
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

// Acts on everything below it, together with the groups above.
class CanvasGroup : public Component {
 public:
  float Alpha() const { return m_alpha; }
  void SetAlpha(float alpha);  // kept within 0..1; multiplied up the tree; 0 still takes touches
  bool interactable = true;    // false: clicks below do nothing, nor do widgets; lists still scroll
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

// Whether a CanvasGroup at or above the object isn't interactable. If `counts` is given, only groups that it accepts.
bool IsBlocked(const SceneObject& object, bool (*counts)(const CanvasGroup&) = nullptr);

}  // namespace engine
