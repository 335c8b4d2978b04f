#include "game/abilities/minefield/Landmine.h"

#include "game/audio/SoundController.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/input/cameras/CameraShake.h"
#include "game/player/Claims.h"
#include "game/player/PlayerTags.h"
#include "game/rendering/GraphicsManager.h"

namespace game {

// Moves the mine to the scene's root. A shot hits the topmost object above the collider, which would else be the whole
// minefield.
void Landmine::Place(Vec3 position, bool isHostile) {
  m_isHostile = isHostile;
  Object().SetParent(nullptr);
  Object().SetPosition(position);
  Object().tag = isHostile ? PlayerTags::ENEMY : PlayerTags::FRIEND;
  Object().SetActive(true);
}

void Landmine::Activate(int health) { m_currentHealth = health; }

void Landmine::Deactivate() {
  m_currentHealth = 0;
  Object().SetActive(false);
}

bool Landmine::IsInReach(Vec3 player, float radius) const {
  return m_isHostile && m_currentHealth > 0 && glm::distance(player, Object().Position()) <= radius;
}

void Landmine::Explode() { Object().Find<NetObject>()->Call<&Landmine::ExplodeLandmine>(To::All); }

void Landmine::ListCalls(Calls& calls) {
  IDamageReceiver::ListCalls(calls);
  calls.On<From::Anybody, &Landmine::ExplodeLandmine>();
}

// Called by the client whose player has stepped on the mine.
void Landmine::ExplodeLandmine(const Caller& caller) {
  constexpr float Seconds = 3;  // how long the explosion is seen
  constexpr float Size = 2;     // metres; the size of the explosion's glare
  const Ref<IGamePlayerController> victim = PlayerOf(caller.player);
  if (m_currentHealth <= 0 || !victim || !IsNear(*victim, Object().Position(), 0)) return;
  ObjectPool::Recycle(ObjectPool::Spawn(*m_explosionPrefab, {.position = Object().Position()}), Seconds);
  if (const auto sounds = Object().Find<SoundController>()) sounds->MakeSound("Explosion");
  GraphicsManager::Glare(Object().Position(), Size);
  CameraShake::ShakeAt(Object().Position());
  Deactivate();
}

void Landmine::AddDamageFrom(const DamageMessage& hit) {
  if (m_currentHealth <= 0) return;
  m_currentHealth -= hit.damage;
  if (m_currentHealth <= 0) Deactivate();
}

static const Registered<Landmine> registered;

}  // namespace game
