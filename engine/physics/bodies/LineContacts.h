#pragma once
#include <btBulletDynamicsCommon.h>

namespace engine {

// How Bullet finds contacts: thick lines (spheres, capsules) and the edges of boxes among triangles are worked out
// directly, in a small part of the time that Bullet's general search takes. The general search also pushes thin boxes
// through floors.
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
