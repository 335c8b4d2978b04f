#pragma once
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Scene.h"

namespace engine {

// The people for whom a navigation mesh is made.
struct NavSettings {
  float height = 1.8f, radius = 0.4f, step = 0.3f;
  float slope = 40;   // degrees
  float cell = 0.2f;  // finest detail of the mesh, in metres
};

// The asset "Engine/Physics". Without it everything meets everything.
struct PhysicsSettings : Asset {
  struct Meeting {  // all layers of `left` meet all of `right`; names have blanks between them
    std::string left, right;
  };
  Vec3 gravity{0, -9.81f, 0};
  std::vector<Meeting> meet;
  LayerMask walkable;  // layers on which agents walk
  NavSettings agent;

  // None if the project has no "Engine/Physics".
  static Ref<PhysicsSettings> Current();

  static void Fields(auto&& field) {
    field(
        Names<&PhysicsSettings::gravity, &PhysicsSettings::meet, &PhysicsSettings::walkable, &PhysicsSettings::agent>);
  }
};

}  // namespace engine
