#pragma once
#include "engine/core/Scene.h"

namespace engine {

class Canvas : public Component {  // disabled: nothing below is drawn or touched; objects, routines and layout go on
 public:
  enum class Mode { Overlay, World };  // of a root canvas. World: drawn by cameras like a thing, never touched
  Mode mode = Mode::Overlay;
  bool overrideSorting = false;  // nested canvas: true takes it out of its parent's order
  int sortingOrder = 0;          // higher is in front
  bool takesTouches = true;
  Rect PixelRect() const;   // of the root
  static void LayoutNow();  // every canvas, at once
};
class CanvasScaler : public Component {  // beside a root canvas; without one a unit is a pixel
 public:
  enum class Mode { ConstantSize, WithScreen };
  Mode mode = Mode::WithScreen;
  Vec2 referenceResolution{1920, 1080};
  float match = 0.5f;  // scale = (width ratio)^(1 − match) × (height ratio)^match
};
class CanvasGroup : public Component {  // acts on everything below; groups above act too
 public:
  float Alpha() const;
  void SetAlpha(float);       // kept within 0..1; multiplied up the tree; 0 still takes touches
  bool interactable = true;   // false: widgets ignore presses; other receivers don't care
  bool blocksTouches = true;  // false: touches go through everything below
};

}  // namespace engine
