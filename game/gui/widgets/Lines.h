#pragma once
#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace game {

// A bent line, drawn as a ribbon of even width.
struct Bend {
  Vec2 from{0}, fromControl{0}, toControl{0}, to{0};
  Vec2 At(float t) const;
};

// A curve from the left edge of its rectangle to the right edge. It begins and ends horizontally.
class UILine : public Graphic {
 public:
  void Init(float start, float end);  // heights of the ends, 0 bottom to 1 top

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
  int m_pointsCount = 10;  // with fewer than 10 there is no line
  float m_curveStart = 0.5f, m_curveEnd = 0;
  // Where the curve's two control points lie, from 0 (left) to 1 (right): at t00 and t11 if both ends are equally high,
  // at t0 and t1 if their heights differ by 0.25 or more, else in between.
  float m_t0 = 0, m_t1 = 0, m_t00 = 0, m_t11 = 0;
};

// A bent line through any number of points, given in this object's coordinates.
class UISpline : public Graphic {
 public:
  struct Point {
    Vec2 position{0}, forward{0}, backward{0};  // forward, backward: control points, relative to position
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
