#include "engine/physics/Simulation.h"

#include "engine/core/Engine.h"
#include "engine/physics/bodies/BodyWorld.h"
#include "engine/physics/space/Space.h"

namespace engine {
namespace {

Global<Simulation> simulation;

}  // namespace

Simulation& Simulation::Current() { return *simulation; }

Simulation::Simulation() { Engine::Current().At(Phase::Simulate) += {this, &Simulation::Step}; }

Simulation::~Simulation() = default;

BodyWorld& Simulation::Bodies() {
  if (!m_bodies) m_bodies = std::make_unique<BodyWorld>();
  return *m_bodies;
}

void Simulation::Step() {
  std::vector<TouchingPair> contacts;
  if (m_bodies) contacts = m_bodies->Step(Space::Now(), Clock::StepLength());
  m_touches.Step(Space::Now(), std::move(contacts));
}

}  // namespace engine
