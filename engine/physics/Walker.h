#pragma once
#include <functional>
#include <vector>

#include "engine/physics/CharacterController.h"
#include "engine/physics/space/Distance.h"

namespace engine {

struct WalkerSettings {
  float radius = 0.4f, height = 1.8f, stepHeight = 0.3f;
  float flattest = 0.7f;  // ground whose normal has a lower y is too steep to walk on
};

// What is in the way. Positions count from where the walker begins, so that they are exact also far from the world's
// origin.
struct Obstacles {
  struct Face {
    explicit Face(const Triangle& triangle)
        : triangle(triangle), normal(triangle.Normal()), extent(triangle.Extent()) {}
    Triangle triangle;
    Vec3 normal;
    Bounds extent;
  };
  struct Round {
    Segment line;
    float radius;
  };
  std::vector<Face> faces;
  std::vector<Round> rounds;
};

// Moves an upright capsule. Near obstacles it goes in small steps, and is pushed out of what it stands in after each.
class Walker {
 public:
  using Gather = std::function<void(const Bounds& region, Obstacles& into)>;

  Walker(const WalkerSettings& settings, Gather gather) : m_is(settings), m_gather(std::move(gather)) {}

  // Returns the way that the walker has made.
  Vec3 Go(Vec3 way);
  Blocked WhatBlocked() const { return m_blocked; }

 private:
  enum class Push { None, Up, Aside, Down };
  struct Contact {
    Push push = Push::None;
    float depth = 0;  // along `out`
    Vec3 out{0};
  };

  bool IsFree(const Bounds& region);
  void Step(Vec3 by);
  float PushOut();
  Contact Worst();
  void Consider(const Closest& closest, float reach, const Vec3* faceNormal, Contact& worst);
  Contact Lift(const Closest& closest, float reach, const Vec3* faceNormal) const;
  Contact Away(const Closest& closest, float reach, const Vec3* faceNormal) const;
  Segment Line() const;
  Bounds Extent() const;

  WalkerSettings m_is;
  Gather m_gather;
  Obstacles m_near;
  Vec3 m_at{0};
  bool m_isRising = false;
  Blocked m_blocked;
};

}  // namespace engine
