#include "engine/physics/PhysicsSettings.h"

#include "engine/assets/Record.h"

namespace engine {

Ref<PhysicsSettings> PhysicsSettings::Current() { return Resources::Load<PhysicsSettings>("Engine/Physics"); }

static const Registered<PhysicsSettings> registered;

}  // namespace engine
