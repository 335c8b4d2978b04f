#pragma once
#include <memory>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Scene.h"

namespace engine {

class Surface;

// What a collider's fields say about its form, in its object's space.
struct ColliderForm {
  std::shared_ptr<const Surface> surface = nullptr;  // none: a sphere, or a capsule along y
  Vec3 center{0}, size{1};                           // without a surface: radius, height with caps (sphere: 0), radius
  bool isUpright = false;                            // stands straight however its object is turned
  friend bool operator==(const ColliderForm&, const ColliderForm&) = default;
};

// A shape that rays hit and that bodies, walkers and triggers run into. It follows its object, the scale included, and
// counts while it is active and enabled. A changed size counts from the next frame on.
class Collider : public Component {
 public:
  bool trigger = false;  // feels others and stops nothing

  Bounds WorldBounds() const;

  void OnEnable() override;
  void OnDisable() override;

  static void Fields(auto&& field) { field(Names<&Collider::trigger>); }

 private:
  friend class Space;
  virtual ColliderForm Form() const = 0;
  int m_place = -1;  // index among the places of the Space
};

class BoxCollider : public Collider {
 public:
  Vec3 center{0}, size{1};

  static void Fields(auto&& field) {
    Collider::Fields(field);
    field(Names<&BoxCollider::center, &BoxCollider::size>);
  }

 private:
  ColliderForm Form() const override;
};

class SphereCollider : public Collider {
 public:
  Vec3 center{0};
  float radius = 0.5f;

  static void Fields(auto&& field) {
    Collider::Fields(field);
    field(Names<&SphereCollider::center, &SphereCollider::radius>);
  }

 private:
  ColliderForm Form() const override;
};

class CapsuleCollider : public Collider {
 public:
  Vec3 center{0};
  float radius = 0.5f, height = 2;  // height: along y, caps included

  static void Fields(auto&& field) {
    Collider::Fields(field);
    field(Names<&CapsuleCollider::center, &CapsuleCollider::radius, &CapsuleCollider::height>);
  }

 private:
  ColliderForm Form() const override;
};

// Corners run clockwise seen from outside, and rays hit only from there. Code that fills a mesh calls OnLoad
// afterwards.
class TriangleMesh : public Asset {
 public:
  std::vector<Vec3> points;
  std::vector<int> triangles;

  // Leaves out triangles with wrong corners, and logs an error.
  void OnLoad() override;
  const std::shared_ptr<const Surface>& Prepared() const { return m_surface; }

  static void Fields(auto&& field) { field(Names<&TriangleMesh::points, &TriangleMesh::triangles>); }

 private:
  std::shared_ptr<const Surface> m_surface;
};

// Can't be a part of a moving body.
class MeshCollider : public Collider {
 public:
  Ref<TriangleMesh> mesh;

  static void Fields(auto&& field) {
    Collider::Fields(field);
    field(Names<&MeshCollider::mesh>);
  }

 private:
  ColliderForm Form() const override;
};

// A component that inherits one of these is told of touches. It must be on the collider's own object, or on that of the
// Body or CharacterController that moves it. Both sides are told, in each physics step after bodies have moved.
struct TriggerEnter {
  virtual void OnTriggerEnter(Collider& other) = 0;
};
struct TriggerStay {
  virtual void OnTriggerStay(Collider& other) = 0;  // in every step while the two touch, the first included
};
struct TriggerExit {
  virtual void OnTriggerExit(Collider& other) = 0;
};
struct CollisionEnter {
  virtual void OnCollisionEnter(Collider& other) = 0;  // a simulated Body has run into something solid
};

}  // namespace engine
