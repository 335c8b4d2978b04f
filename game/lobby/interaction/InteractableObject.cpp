#include "game/lobby/interaction/InteractableObject.h"

#include <unordered_map>
#include <utility>

#include "engine/core/Engine.h"
#include "engine/net/Room.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Graphic.h"
#include "game/data/texts/Locale.h"
#include "game/player/Claims.h"

namespace game {
namespace {

Global<std::unordered_map<std::uint32_t, Ref<InteractableObject>>> all;  // by their triggers' ids

// In documents an entry's name is the key of a text: puts the text in its place.
void Translate(Interaction& entry) {
  entry.Name = Locale::TryGet(entry.Name);
  for (Interaction& child : entry.NestedInteractions) Translate(child);
}

}  // namespace

Ref<InteractableObject> InteractableObject::Find(const Collider& trigger) {
  const auto found = all->find(trigger.Id());
  return found == all->end() ? nullptr : found->second;
}

std::string InteractableObject::Name() const {
  return m_photonPlayer ? ShownName(m_photonPlayer->name) : m_interaction.Name;
}

Vec3 InteractableObject::GetCenter() const { return (m_center ? *m_center : Object()).Position(); }

void InteractableObject::SetInteractions(std::vector<InteractionData> stored) {
  m_interactions = std::move(stored);
  m_interaction = Rebuilt(m_interactions);
  Translate(m_interaction);
}

void InteractableObject::OnCreate() {
  SetInteractions(m_interactions);
  m_trigger = Object().Find<Collider>();
  all->emplace(m_trigger->Id(), this);
}

void InteractableObject::OnDestroy() {
  std::erase_if(*all, [&](const auto& entry) { return entry.second == Ref<InteractableObject>(this); });
}

static const Registered<InteractableObject> registered;

}  // namespace game
