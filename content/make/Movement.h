// Where a gun and the hands on it are while a clip of motion/hands plays.
#pragma once
#include <string>
#include <vector>

#include "content/make/Arms.h"

namespace make {

struct MoveKey {
  float time = 0;
  engine::Vec3 at{0}, turn{0};  // turn: degrees
};

class Movement {
 public:
  // `style` is the whole .hands file, `clip` one of its clips, `points` those of the gun's shape. The first two must
  // outlive this object.
  Movement(const Json& style, const Json& clip, const Points& points);

  const float length;
  static constexpr int FramesPerSecond = 30;

  // Both are seen from the eyes.
  Place Gun(float time) const;
  Place Wrist(Side, float time) const;
  bool LetsGo() const { return m_clip.contains("right"); }  // the right hand leaves the grip

  // A moving part, seen from the gun. It turns about the shape's point of the same name, and sticks to the hand that
  // takes it.
  Place Part(const std::string& name, float time) const;

 private:
  bool IsCarried(const std::string& part, float time) const;
  Place Hold(Side, const std::string& name, float time) const;

  const Json &m_style, &m_clip;
  const Points m_points;
  Place m_home;
  std::vector<MoveKey> m_gun;  // one for each frame
};

}  // namespace make
