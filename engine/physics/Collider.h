#pragma once
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Scene.h"

namespace engine {

// Shapes. They follow their object, its scale included, and count while active and enabled.
class Collider : public Component {  // Id() is the "hash"
 public:
  bool trigger = false;  // feels others and stops nothing
  Bounds WorldBounds() const;
};
struct BoxCollider : Collider {
  Vec3 center{0}, size{1};
};
struct SphereCollider : Collider {
  Vec3 center{0};
  float radius = 0.5f;
};  // on a player: its head
struct CapsuleCollider : Collider {
  Vec3 center{0};
  float radius = 0.5f, height = 2;
};  // along y, caps included
struct TriangleMesh : Asset {
  std::vector<Vec3> points;
  std::vector<int> triangles;
  void OnLoad() override;
};
struct MeshCollider : Collider {
  Ref<TriangleMesh> mesh;
};  // not on a moving Body

// A component hears what it inherits (rules 8 to 11).
struct TriggerEnter {
  virtual void OnTriggerEnter(Collider& other) = 0;
};
struct TriggerStay {
  virtual void OnTriggerStay(Collider& other) = 0;
};  // every step while it lasts, the first included
struct TriggerExit {
  virtual void OnTriggerExit(Collider& other) = 0;
};
struct CollisionEnter {
  virtual void OnCollisionEnter(Collider& other) = 0;
};  // a simulated Body has run into something solid

}  // namespace engine
