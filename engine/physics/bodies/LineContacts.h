#pragma once
#include <btBulletDynamicsCommon.h>

namespace engine {

// How Bullet finds contacts: thick lines (spheres, capsules) among triangles are worked out directly, which takes a small
// part of the general search.
class ContactFinders : public btDefaultCollisionConfiguration {
 public:
  btCollisionAlgorithmCreateFunc* getCollisionAlgorithmCreateFunc(int one, int other) override;

 private:
  struct LineFinder : btCollisionAlgorithmCreateFunc {
    btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                   const btCollisionObjectWrapper* one,
                                                   const btCollisionObjectWrapper* other) override;
  };
  LineFinder m_lineFinder;
};

}  // namespace engine
