#pragma once
#include <array>
#include <optional>

#include "engine/core/Scene.h"

namespace engine {

// The rectangle of a UI object; a component that places its scene object. Units: the canvas's, y up.
class UiRect : public Component {  // new: anchors and pivot (0.5, 0.5), 100 × 100
 public:
  // size = parent's size × (anchorMax − anchorMin) + sizeDelta; the pivot stands at anchoredPosition from the anchors' point at pivot.
  Vec2 AnchorMin() const;
  Vec2 AnchorMax() const;
  Vec2 Pivot() const;
  Vec2 AnchoredPosition() const;
  Vec2 SizeDelta() const;
  void SetAnchors(Vec2 min, Vec2 max);
  void SetPivot(Vec2);  // both keep anchoredPosition and sizeDelta
  void SetAnchoredPosition(Vec2);
  void SetSizeDelta(Vec2);
  Vec2 OffsetMin() const;
  Vec2 OffsetMax() const;
  void SetOffsetMin(Vec2);
  void SetOffsetMax(Vec2);
  Vec2 Size() const;
  void SetSize(Vec2);                        // the real size, whatever the anchors
  Rect Area() const;                         // {−pivot × size, size}, in own space
  std::array<Vec3, 4> WorldCorners() const;  // bottom left, top left, top right, bottom right
  bool Contains(Vec2 screenPoint) const;
  std::optional<Vec2> ToLocal(Vec2 screenPoint) const;  // none: scaled to nothing
};

}  // namespace engine
