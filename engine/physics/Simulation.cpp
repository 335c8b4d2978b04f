#include "engine/physics/Simulation.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/core/Guard.h"
#include "engine/physics/bodies/BodyWorld.h"

namespace engine {
namespace {

Global<Simulation> simulation;

std::vector<TouchingPair> TouchedTriggers(const Space& space) {
  std::vector<TouchingPair> found;
  for (const Space::Place& trigger : space.Places()) {
    if (!trigger.collider || !trigger.collider->trigger) continue;
    space.ForEachNear(trigger.shape.WorldBounds(), [&](const Space::Place& other) {
      const bool comesTwice = other.collider->trigger && other.collider->Id() < trigger.collider->Id();
      if (!comesTwice && Space::CanMeet(trigger, other) && trigger.shape.Touches(other.shape))
        found.emplace_back(trigger, other);
    });
  }
  std::ranges::sort(found);
  return found;
}

std::vector<TouchingPair> Without(const std::vector<TouchingPair>& all, const std::vector<TouchingPair>& others) {
  std::vector<TouchingPair> rest;
  std::ranges::set_difference(all, others, std::back_inserter(rest));
  return rest;
}

// Calls the components of an object that have this hook. Those that an earlier call has destroyed or switched off are
// skipped.
template <class Listener> void Tell(const TouchingPair& touch, const Ref<SceneObject>& object,
                                    const Ref<Collider>& about, void (Listener::*hook)(Collider&), const char* name) {
  if (!object) return;
  for (const Ref<Listener>& listener : object->FindAll<Listener>()) {
    if (!touch.one.collider || !touch.other.collider) return;
    Component* component = dynamic_cast<Component*>(listener.Get());
    if (component && component->IsActiveAndEnabled())
      Guarded(*component, name, [&] { (listener.Get()->*hook)(*about); });
  }
}

template <class Listener>
void TellAll(const std::vector<TouchingPair>& touches, void (Listener::*hook)(Collider&), const char* name) {
  for (const TouchingPair& touch : touches) {
    for (auto [side, about] : {std::pair(&touch.one, &touch.other), std::pair(&touch.other, &touch.one)}) {
      if (!touch.one.collider || !touch.other.collider) break;
      const Ref<SceneObject> own = side->collider->Object();
      Tell(touch, own, about->collider, hook, name);
      if (side->mover != own) Tell(touch, side->mover, about->collider, hook, name);
    }
  }
}

}  // namespace

TouchingPair::TouchingPair(const Space::Place& a, const Space::Place& b)
    : one{a.collider, a.mover, a.collider->Id()}, other{b.collider, b.mover, b.collider->Id()} {
  if (one.id > other.id) std::swap(one, other);
}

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
  const std::vector<TouchingPair> triggers = TouchedTriggers(Space::Now());
  std::ranges::sort(contacts);
  contacts.erase(std::unique(contacts.begin(), contacts.end()), contacts.end());
  const std::vector<TouchingPair> left = Without(m_triggers, triggers), entered = Without(triggers, m_triggers);
  const std::vector<TouchingPair> hits = Without(contacts, m_contacts);
  m_triggers = triggers;
  m_contacts = std::move(contacts);

  TellAll(left, &TriggerExit::OnTriggerExit, "OnTriggerExit");
  TellAll(entered, &TriggerEnter::OnTriggerEnter, "OnTriggerEnter");
  TellAll(triggers, &TriggerStay::OnTriggerStay, "OnTriggerStay");
  TellAll(hits, &CollisionEnter::OnCollisionEnter, "OnCollisionEnter");
}

}  // namespace engine
