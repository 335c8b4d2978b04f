#pragma once
#include <memory>

#include "engine/physics/Touches.h"

namespace engine {

class BodyWorld;

// The physics step: bodies move, then everybody hears what touches him.
class Simulation {
 public:
  static Simulation& Current();
  Simulation();
  ~Simulation();

  BodyWorld& Bodies();  // made when first asked for

 private:
  void Step();

  std::unique_ptr<BodyWorld> m_bodies;
  Touches m_touches;
};

}  // namespace engine
