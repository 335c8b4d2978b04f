#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

class Canvas;
class CanvasGroup;
class Graphic;
class LayoutGroup;
struct FitContent;
struct LayoutSize;
struct Mask;
struct UiEffect;
struct UiUpkeep;

// The components of a UI object: the first of each kind, or null; of the last two kinds all.
struct UiParts {
  Canvas* canvas = nullptr;
  CanvasGroup* group = nullptr;
  Graphic* graphic = nullptr;
  Mask* mask = nullptr;
  LayoutGroup* layout = nullptr;
  LayoutSize* size = nullptr;
  FitContent* fit = nullptr;
  std::vector<UiEffect*> effects;
  std::vector<UiUpkeep*> upkeep;
};

// The rectangle of a UI object, which places its scene object. It counts in units of the canvas, y up.
//
// Its size is the parent's size × (anchorMax − anchorMin) + sizeDelta. The anchor point lies in the parent at
// mix(anchorMin, anchorMax, pivot), where 0 is left or bottom and 1 right or top. From there anchoredPosition leads to
// the rectangle's pivot.
//
// Setters move the object and all below it at once. Moving the scene object changes anchoredPosition; a new parent is
// noticed at the next use, at the latest before drawing.
class UiRect final : public Component {
 public:
  Vec2 AnchorMin() const { return m_anchorMin; }
  Vec2 AnchorMax() const { return m_anchorMax; }
  Vec2 Pivot() const { return m_pivot; }
  Vec2 AnchoredPosition() const;
  void SetAnchors(Vec2 min, Vec2 max);  // keeps anchoredPosition and sizeDelta
  void SetPivot(Vec2 pivot);            // keeps anchoredPosition and sizeDelta
  void SetAnchoredPosition(Vec2 position);
  void SetSizeDelta(Vec2 delta);

  Vec2 OffsetMin() const;  // from anchorMin to the lower left corner
  Vec2 OffsetMax() const;  // from anchorMax to the upper right corner
  void SetOffsetMin(Vec2 offset);
  void SetOffsetMax(Vec2 offset);

  // The real size, whatever the anchors are.
  Vec2 Size() const { return Area().size; }
  void SetSize(Vec2 size);
  // For layout groups. Along `axis` (0: x, 1: y) the anchors go to the parent's left or upper edge, and the rectangle
  // begins `distance` inwards from there.
  void PlaceFromTopLeft(int axis, float distance, float size);

  Rect Area() const;                         // {−pivot × size, size}, in its own space
  std::array<Vec3, 4> WorldCorners() const;  // bottom left, top left, top right, bottom right
  bool Contains(Vec2 screenPoint) const;
  std::optional<Vec2> ToLocal(Vec2 screenPoint) const;  // none: scaled to nothing

  // Updates the fields if the scene object has moved or got another parent.
  void Notice() const;

  // To be used in the current call only.
  const UiParts& Parts() const;

  static void Fields(auto&& field) {
    field(Names<&UiRect::m_anchorMin, &UiRect::m_anchorMax, &UiRect::m_pivot, &UiRect::m_sizeDelta>, &UiRect::Reshape);
    field("anchoredPosition", &UiRect::m_position, &UiRect::Place);
    field(Names<&UiRect::m_placedAt>);  // copied, too: else a copy would think that its object was moved
  }

  void OnEnable() override { Notice(); }

 private:
  void Adopt();    // called after the scene object was moved or got another parent
  void Reshape();  // called after a field was written; doesn't undo moves of the scene object
  void Place();    // puts the object, and all below it, where the fields say
  bool Take(Vec2& field, Vec2 value);
  void Grow(Vec2 by, Vec2 moves);
  void CheckFields();
  void FollowParent();
  Vec2 ParentSize() const;
  Vec2 AnchorPoint() const;  // in the parent's space

  Vec2 m_anchorMin{0.5f}, m_anchorMax{0.5f}, m_pivot{0.5f}, m_position{0}, m_sizeDelta{100};
  Vec2 m_placedAt{0};  // where the scene object was put last
  bool m_isPlaced = false;
  Rect m_area{{-50, -50}, {100, 100}};
  Ref<SceneObject> m_parent;
  Ref<UiRect> m_parentRect;

  mutable UiParts m_parts;
  mutable std::uint64_t m_partsOf = 0;     // what m_parts was made from: number of components, and the last one's id
  mutable std::uint64_t m_noticedAt = ~0;  // PoseVersions() at the last Notice()
};

// Null: the object belongs to no UI.
inline UiRect* RectOf(const SceneObject& object) { return object.FindExactly<UiRect>(); }

}  // namespace engine
