#pragma once
#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace game {

// Lines that bend, as ribbons of even width.
struct Bend {
  Vec2 from{0}, fromControl{0}, toControl{0}, to{0};
  Vec2 At(float t) const;
};

// From its left edge to its right one, level at both ends.
class UILine : public Graphic {
 public:
  void Init(float start, float end);  // heights, 0 bottom to 1 top

  Ref<Texture> MainTexture() const override { return m_mainTexture; }
  void Build(UiMesh&) const override;

  static void Fields(auto&& field) {
    using T = UILine;
    Graphic::Fields(field);
    field(Names<&T::m_mainTexture>, Optional);
    field(Names<&T::m_scale, &T::m_thickness, &T::m_pointsCount, &T::m_curveStart, &T::m_curveEnd, &T::m_t0, &T::m_t1,
                &T::m_t00, &T::m_t11>);
  }

 private:
  Ref<Texture> m_mainTexture;
  float m_scale = 1, m_thickness = 2;
  int m_pointsCount = 10;  // fewer: no line
  float m_curveStart = 0.5f, m_curveEnd = 0;
  float m_t0 = 0, m_t1 = 0, m_t00 = 0,
        m_t11 = 0;  // control points from left to right: of ends far apart; of level ones
};

// Through points anywhere in its own space.
class UISpline : public Graphic {
 public:
  struct Point {
    Vec2 position{0}, forward{0}, backward{0};  // forward, backward: where its control points stand from there
    float width = 1;
  };
  void Clear() { m_points.clear(); }
  void Push(const Point& point) { m_points.push_back(point); }

  void Build(UiMesh&) const override;
  static void Fields(auto&& field) { Graphic::Fields(field); }

 private:
  std::vector<Point> m_points;
};

}  // namespace game
