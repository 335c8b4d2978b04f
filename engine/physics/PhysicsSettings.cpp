#include "engine/physics/PhysicsSettings.h"

#include "engine/assets/Record.h"

namespace engine {

Ref<PhysicsSettings> PhysicsSettings::Current() { return Resources::Load<PhysicsSettings>("Engine/Physics"); }

LayerMask PhysicsSettings::WalkableLayers() const {
  LayerMask layers;
  for (const std::string& name : walkable) layers.bits |= Layers::Mask({name}).bits;
  return layers;
}

static const Registered<PhysicsSettings> registered;

}  // namespace engine
