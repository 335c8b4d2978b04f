#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"

namespace engine {

class UiRect;

enum class Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

// Which share of the free room lies left of the content and above it: 0, 0.5 or 1.
inline Vec2 PartOf(Align align) { return Vec2(int(align) % 3, int(align) / 3) * 0.5f; }

struct Padding {
  int left = 0, right = 0, top = 0, bottom = 0;
};

// What an object would like to have along one axis. If it asks for nothing, it keeps its size.
struct Wish {
  float minimum = 0, preferred = 0, flexible = 0;
  bool asks = false;
  bool isOwn = false;  // from a LayoutSize: groups fulfil it even without controlWidth or controlHeight
};

// Places its children in every frame, in sibling order, and sets their anchors to its upper left corner. So animations
// and fingers can't move the children, only what stands inside them. Inactive, ignored and dying children are left out.
class LayoutGroup : public Component {
 public:
  Padding padding;
  Align childAlignment = Align::TopLeft;
  bool controlWidth = false, controlHeight = false;  // children get the size that they ask for, else they keep theirs
  bool expandWidth = false, expandHeight = false;    // children share the room that is left over

  virtual Wish Needs(int axis) const = 0;
  virtual void Arrange(int axis) = 0;

  static void Fields(auto&& field) {
    field(Names<&LayoutGroup::padding, &LayoutGroup::childAlignment, &LayoutGroup::controlWidth,
                &LayoutGroup::controlHeight, &LayoutGroup::expandWidth, &LayoutGroup::expandHeight>);
  }

 protected:
  std::vector<UiRect*> Members() const;
  bool Controls(int axis) const { return axis == 0 ? controlWidth : controlHeight; }
  bool Expands(int axis) const { return axis == 0 ? expandWidth : expandHeight; }
  float PaddingBefore(int axis) const { return float(axis == 0 ? padding.left : padding.top); }
  float PaddingOf(int axis) const;
};

class LineGroup : public LayoutGroup {
 public:
  float spacing = 0;

  Wish Needs(int axis) const override;
  void Arrange(int axis) override;

  static void Fields(auto&& field) {
    field(Names<&LineGroup::spacing>);
    LayoutGroup::Fields(field);
  }

 protected:
  explicit LineGroup(int axis) : m_axis(axis) {}

 private:
  Wish WishOf(const UiRect& member, int axis) const;
  void ArrangeAlong(const std::vector<UiRect*>& members, float room);
  void ArrangeAcross(const std::vector<UiRect*>& members, float room);
  int m_axis;
};

struct Row : LineGroup {
  Row() : LineGroup(0) {}
};

struct Column : LineGroup {
  Column() : LineGroup(1) {}
};

class Grid : public LayoutGroup {
 public:
  enum class Constraint { Flexible, FixedColumns, FixedRows };
  Vec2 cellSize{100, 100}, spacing{0, 0};
  Constraint constraint = Constraint::Flexible;
  int constraintCount = 2;

  Wish Needs(int axis) const override;
  void Arrange(int axis) override;

  static void Fields(auto&& field) {
    field(Names<&Grid::cellSize, &Grid::spacing, &Grid::constraint, &Grid::constraintCount>);
    LayoutGroup::Fields(field);
  }

 private:
  int Columns(int count) const;
};

// What an object asks of the group above it, or of its own FitContent; −1: nothing. `maximum` limits the size for which
// its text or members ask.
struct LayoutSize : Component {
  Vec2 minimum{-1}, preferred{-1}, flexible{-1}, maximum{-1};
  bool ignored = false;

  static void Fields(auto&& field) {
    field(Names<&LayoutSize::minimum, &LayoutSize::preferred, &LayoutSize::flexible, &LayoutSize::maximum,
                &LayoutSize::ignored>);
  }
};

// Makes an element as large as its text or group needs, or as a LayoutSize beside it asks.
struct FitContent : Component {
  bool width = false, height = false;

  static void Fields(auto&& field) { field(Names<&FitContent::width, &FitContent::height>); }
};

void LayoutNow(UiRect& top);
// LayoutNow in two steps: FindPlacing lists what has something to place, from the top down, and Place does the work.
std::vector<Ref<UiRect>> FindPlacing(SceneObject& top);
void Place(const std::vector<Ref<UiRect>>& placing);

}  // namespace engine
