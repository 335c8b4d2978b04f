#pragma once
#include <string>
#include <vector>

#include "engine/ui/Pointer.h"

namespace engine {

class Graphic;
class Text;
class UiRect;
// Disabled component: no pointer event at all. Not interactable: it takes them and does nothing.
class Widget : public Component,
               public PointerDown,
               public PointerUp,
               public PointerExit,
               public PointerSelect,
               public PointerDeselect {
 public:
  bool interactable = true;
  Ref<Graphic> target;  // takes the colours below in 0.1 s; none: the graphic beside it
  Color pressedColor{0.8f, 0.8f, 0.8f, 1}, disabledColor{0.6f, 0.6f, 0.6f, 0.6f};
  bool IsInteractable() const;  // and every canvas group above
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void OnPointerExit(PointerEvent&) override;
  void OnSelected() override;
  void OnDeselected() override;
};
struct Button : Widget, PointerClick {
  Event<> clicked;
  void OnPointerClick(PointerEvent&) override;
};
struct ToggleGroup;
class Toggle : public Widget, public PointerClick {
 public:
  Ref<Graphic> mark;
  Event<bool> changed;  // mark: drawn while on
  bool IsOn() const;
  void Set(bool on);
  void SetQuietly(bool on);
  void SetGroup(Ref<ToggleGroup>);
  void OnPointerClick(PointerEvent&) override;
};
struct ToggleGroup : Component {
  bool allowAllOff = false;
  std::vector<Ref<Toggle>> On() const;
  void SetAllOff();
};
class Slider : public Widget, public PointerDrag {
 public:
  Ref<UiRect> fill, handle;
  bool vertical = false, wholeNumbers = false;
  Event<float> changed;
  float Value() const;
  float Min() const;
  float Max() const;
  void Set(float);
  void SetQuietly(float);
  void SetRange(float min, float max);  // clamps the value, and says so when it changed
  void OnDrag(PointerEvent&) override;
};
struct Scrollbar : Widget, PointerDrag {
  Ref<UiRect> handle;
  bool vertical = false;
  float size = 1, value = 0;
  Event<float> changed;
  void OnDrag(PointerEvent&) override;
};
struct ScrollView : Component, PointerPotentialDrag, PointerBeginDrag, PointerDrag, PointerEndDrag, PointerScroll {
  Ref<UiRect> content, view;
  bool horizontal = true, vertical = true;
  Ref<Scrollbar> horizontalBar, verticalBar;
  Event<Vec2> changed;
  Vec2 Position() const;
  void SetPosition(Vec2);  // 0 left/bottom, 1 right/top; set before layout it holds after it
  void OnPotentialDrag(PointerEvent&) override;
  void OnBeginDrag(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnEndDrag(PointerEvent&) override;
  void OnPointerScroll(PointerEvent&) override;
};
class Dropdown : public Widget, public PointerClick {
 public:
  std::vector<std::string> options;
  Ref<Text> caption;
  Event<int> changed;
  Ref<UiRect> list, item;  // item: the row to copy, with a Text and a Toggle
  int Value() const;
  void Set(int);
  void SetQuietly(int);
  void Refresh();
  void OnPointerClick(PointerEvent&) override;
};
class InputField : public Widget, public PointerClick {  // one line
 public:
  std::string text;
  Ref<Text> label, hint;
  int characterLimit = 0;
  Event<std::string> changed, ended;  // ended: Enter or focus lost
  bool IsFocused() const;
  void Focus(bool);
  void OnPointerClick(PointerEvent&) override;
};

}  // namespace engine
