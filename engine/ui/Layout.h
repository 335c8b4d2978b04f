#pragma once
#include "engine/core/Scene.h"

namespace engine {

class UiRect;

enum class Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
struct Padding {
  int left = 0, right = 0, top = 0, bottom = 0;
};
class LayoutGroup : public Component {
 public:
  Padding padding;
  Align childAlignment = Align::TopLeft;
  bool controlWidth = false, controlHeight = false;  // children get their preferred size instead of keeping their own
  bool expandWidth = false, expandHeight = false;    // room left over is shared out among all
  void Recompute();                                  // widths, then heights, at once
};
struct LineGroup : LayoutGroup {
  float spacing = 0;
};
struct Row : LineGroup {};
struct Column : LineGroup {};
struct Grid : LayoutGroup {
  enum class Constraint { Flexible, FixedColumns, FixedRows };
  Vec2 cellSize{100, 100}, spacing{0, 0};
  Constraint constraint = Constraint::Flexible;
  int constraintCount = 2;
};
struct LayoutSize : Component {  // what an object asks of the group above it; −1: nothing
  Vec2 minimum{-1}, preferred{-1}, flexible{-1};
  bool ignored = false;
};
struct FitContent : Component {
  bool width = false, height = false;
};  // own size = what its text or group needs
void LayoutNow(UiRect&);
bool IsLayoutRunning();
void AfterNextLayout(Delegate<>);
void CancelAfterLayout(Delegate<>);  // called once, when sizes are final and nothing is drawn yet

}  // namespace engine
