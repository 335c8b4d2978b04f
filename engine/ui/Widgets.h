#pragma once
#include <string>
#include <vector>

#include "engine/ui/Pointer.h"
#include "engine/ui/UiUpkeep.h"

namespace engine {

class Graphic;
class Text;
class UiRect;

// A disabled widget gets no pointer event at all; one that isn't interactable takes them and does nothing.
class Widget : public Component,
               public UiUpkeep,
               public PointerDown,
               public PointerUp,
               public PointerExit,
               public PointerDeselect {
 public:
  bool interactable = true;
  Ref<Graphic> target;  // fades to the colours below in 0.1 s; none: the graphic beside this widget
  Color pressedColor{0.8f, 0.8f, 0.8f, 1}, disabledColor{0.6f, 0.6f, 0.6f, 0.6f};

  bool IsInteractable() const;  // false also if a CanvasGroup above forbids it

  void OnPointerDown(PointerEvent& pointer) override;
  void OnPointerUp(PointerEvent& pointer) override;
  void OnPointerExit(PointerEvent& pointer) override;
  void OnDeselected() override {}
  void KeepUp() override;

  static void Fields(auto&& field) {
    field(Names<&Widget::interactable, &Widget::pressedColor, &Widget::disabledColor>);
    field(Names<&Widget::target>, Optional);
  }

 private:
  enum class Look { Normal, Pressed, Disabled };
  Look m_look = Look::Normal;
  const PointerEvent* m_pressedBy = nullptr;
};

struct Button : Widget, PointerClick {
  Event<> clicked;

  void OnPointerClick(PointerEvent& pointer) override;
  static void Fields(auto&& field) {
    field(Names<&Button::clicked>);
    Widget::Fields(field);
  }
};

struct ToggleGroup;

// `changed` is raised only if the value differs from before, and never by SetQuietly.
class Toggle : public Widget, public PointerClick {
 public:
  Ref<Graphic> mark;  // drawn while on
  Event<bool> changed;

  bool IsOn() const { return m_on; }
  void Set(bool on);
  void SetQuietly(bool on);
  void SetGroup(Ref<ToggleGroup> group) { m_group = group; }

  Toggle();
  ~Toggle() override;

  void OnPointerClick(PointerEvent& pointer) override;
  void KeepUp() override;
  static void Fields(auto&& field) {
    field(Names<&Toggle::m_on, &Toggle::changed>);
    field(Names<&Toggle::mark, &Toggle::m_group>, Optional);
    Widget::Fields(field);
  }

 private:
  friend struct ToggleGroup;
  void Change(bool on, bool quietly);
  void ShowMark();
  bool m_on = false;
  Ref<ToggleGroup> m_group;
};

// Before a toggle is switched on, the others are switched off. The one that is on can't be switched off, not even by
// code, unless `allowAllOff` is set.
struct ToggleGroup : Component {
  bool allowAllOff = false;

  std::vector<Ref<Toggle>> On() const;
  void SetAllOff();  // works without `allowAllOff`, too

  static void Fields(auto&& field) { field(Names<&ToggleGroup::allowAllOff>); }
};

class Slider : public Widget, public PointerDrag {
 public:
  Ref<UiRect> fill, handle;  // their anchors follow the value
  bool wholeNumbers = false;
  Event<float> changed;

  float Value() const { return m_value; }
  float Min() const { return m_min; }
  float Max() const { return m_max; }
  void Set(float value);
  void SetQuietly(float value);
  void SetRange(float min, float max);  // clamps the value, and raises the event if that changed it

  void OnPointerDown(PointerEvent& pointer) override;
  void OnDrag(PointerEvent& pointer) override;
  void KeepUp() override;
  static void Fields(auto&& field) {
    field(Names<&Slider::m_value, &Slider::m_min, &Slider::m_max, &Slider::wholeNumbers, &Slider::changed>);
    field(Names<&Slider::fill, &Slider::handle>, Optional);
    Widget::Fields(field);
  }

 private:
  float Allowed(float value) const;
  void Follow(const PointerEvent& pointer);
  float m_value = 0, m_min = 0, m_max = 1;
};

struct ConditionalFloat {
  bool Condition = true;
  float Value = 0;  // counts if the condition holds
};

// Shows the part of its content that lies in its view. Fingers, the wheel and keys move the content. After a flick it
// runs on, and when it was pulled over its edge it springs back.
class ScrollView : public Component,
                   public UiUpkeep,
                   public PointerPotentialDrag,
                   public PointerDrag,
                   public PointerEndDrag,
                   public PointerScroll {
 public:
  Ref<UiRect> content;  // its parent is the view
  bool horizontal = true, vertical = true;
  // Whether the content runs on after a flick, and the share of its speed that is left after a second.
  ConditionalFloat inertia{true, 0.05f};
  // What happens at an edge: the content goes on, can be pulled over it and springs back, or stops.
  enum class MovementType { Unrestricted, Elastic, Clamped };
  MovementType Movement = MovementType::Elastic;
  float Elasticity = 0.1f;      // seconds in which the content springs back
  float ScrollSensitivity = 1;  // factor for turns of the wheel
  bool Locked = false;          // true: fingers and the wheel don't move the content
  Event<Vec2> changed;

  Vec2 Position() const;            // 0 left and bottom, 1 right and top
  void SetPosition(Vec2 position);  // kept by the next layout, even if sizes change
  void GlideTo(Vec2 position);      // moves there smoothly, as after a turn of the wheel
  Vec2 Free() const;                // how far the content can be moved from end to end; 0: it can't

  void OnDisable() override;
  void OnPotentialDrag(PointerEvent& pointer) override;
  void OnDrag(PointerEvent& pointer) override;
  void OnEndDrag(PointerEvent& pointer) override;
  void OnPointerScroll(PointerEvent& pointer) override;
  void KeepUp() override;
  static void Fields(auto&& field) {
    using T = ScrollView;
    field(Names<&T::content, &T::horizontal, &T::vertical, &T::inertia, &T::Movement, &T::Elasticity,
                &T::ScrollSensitivity, &T::Locked, &T::changed>);
  }

 private:
  const UiRect& View() const;
  Vec2 Hidden() const;  // by how much the content is larger than the view
  Vec2 Allowed(Vec2 position) const;
  void Place(Vec2 position);
  Vec2 Offset() const;
  Vec2 MoveBy(Vec2 canvasUnits);  // returns how far the content would have gone over its edges
  void RunOn();

  std::optional<Vec2> m_wanted;  // a position that was set, until the next layout
  Vec2 m_shown{-1};
  Vec2 m_glide{0};       // canvas units a second, after the finger has left
  Vec2 m_over{0};        // how far a finger has pulled the content over its edges
  Vec2 m_ahead{0};       // the way that the content has still to go after GlideTo or turns of the wheel
  double m_movedAt = 0;  // when a finger has moved the content last
};

class Dropdown : public Widget, public PointerClick {
 public:
  std::vector<std::string> options;
  Ref<Text> caption;
  Event<int> changed;
  Ref<UiRect> list;  // shown while the dropdown is open: below it, or above if there is no room
  Ref<UiRect> item;  // the row to copy, with a Text and a Toggle

  int Value() const { return m_value; }
  void Set(int value);
  void SetQuietly(int value);
  void Refresh();  // call it after a change of the options

  void OnPointerClick(PointerEvent& pointer) override;
  void OnDeselected() override;
  static void Fields(auto&& field) {
    field(Names<&Dropdown::options, &Dropdown::caption, &Dropdown::list, &Dropdown::item, &Dropdown::changed,
                &Dropdown::m_value>);
    Widget::Fields(field);
  }

 protected:
  bool IsOpen() const { return m_isOpen; }
  virtual void Fold() { RemoveList(); }  // called when the list closes, by the player or by code
  void PlaceList(float unfolded = 1);    // `unfolded`: share of the list that is seen
  void RemoveList();

 private:
  void Open();
  void Close();
  void Choose(int value);
  int m_value = 0;
  bool m_isOpen = false;
  std::vector<Ref<SceneObject>> m_rows;
  float m_mostHeight = 0;  // the list's height in its .ui file; 0: it hasn't been open yet
  float m_below = 0;       // from the widget's upper edge down to the list's, in the .ui file
};

class InputField : public Widget, public PointerClick {  // for one line of text
 public:
  std::string text;
  Ref<Text> label, hint;
  int characterLimit = 0;  // 0: no limit
  Event<std::string> changed;
  Event<std::string> ended;  // raised by Enter, and when the field loses the focus

  bool IsFocused() const { return m_isFocused; }
  void Focus(bool on);

  void OnPointerClick(PointerEvent& pointer) override;
  void OnDeselected() override;
  void KeepUp() override;
  static void Fields(auto&& field) {
    field(Names<&InputField::text, &InputField::label, &InputField::characterLimit, &InputField::changed,
                &InputField::ended>);
    field(Names<&InputField::hint>, Optional);
    Widget::Fields(field);
  }

 private:
  void TakeInput();
  bool m_isFocused = false;
};

}  // namespace engine
