#include "game/abilities/thrown/ThrowableObject.h"

#include "engine/net/NetObject.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/data/ProjectLayers.h"
#include "game/player/Claims.h"

namespace game {

bool ThrowableObject::IsLocal() const { return Object().Find<NetObject>()->IsMine(); }

void ThrowableObject::OnCreate() {
  Stop();
  ShowMainObjects(false);
  if (trailRenderer) trailRenderer->Enable(false);
}

void ThrowableObject::ActivateThrow(Vec3 force) {
  Push(force);
  Object().Find<NetObject>()->Call<&ThrowableObject::SetForcePosition>(To::Others, Object().Position(), force);
  StartRoutine(EndIfLost());
}

void ThrowableObject::SetForcePosition(Vec3 position, Vec3 force) {
  Object().SetPosition(position);
  Push(force);
}

void ThrowableObject::Push(Vec3 force) {
  constexpr float seconds = 1 / 60.0f;
  Body& body = *Object().Find<Body>();
  body.kinematic = false;
  body.useGravity = true;
  body.AddImpulse(force * seconds);
  Show();
  OnThrown();
}

void ThrowableObject::Show() {
  const Ref<IGamePlayerController> thrower = PlayerOf(Object().Find<NetObject>()->Owner());
  if (thrower && !IsLocal()) EmptyHandOf(*thrower);
  StartRoutine(Appear());
}

void EmptyHandOf(const IGamePlayerController& thrower) {
  const auto slot = thrower.PlayerAbilityController();
  if (slot && slot->ActiveAbility()) slot->ActiveAbility()->Object().SetActive(false);
}

void ThrowableObject::Stop() {
  Body& body = *Object().Find<Body>();
  body.SetVelocity(Vec3(0));
  body.useGravity = false;
  body.kinematic = true;
}

void ThrowableObject::StopForAll() {
  Stop();
  Object().Find<NetObject>()->Call<&ThrowableObject::StopAllRPC>(To::OthersKept, Object().Position());
}

// Stops the thing. Also shows it, since clients that came after the throw don't show it yet.
void ThrowableObject::StopAllRPC(Vec3 position) {
  Object().SetPosition(position);
  Stop();
  Show();
}

// Shows the trail first, and the thing itself only later: right before the eyes it would fill the picture.
Routine ThrowableObject::Appear() {
  for (const Ref<SceneObject>& object : mainObjects)
    object->layer = IsLocal() ? ProjectLayers::NON_MAIN_OBJECT : ProjectLayers::ENEMY_NON_MAIN_OBJECT;
  co_await frames(2);
  if (trailRenderer) trailRenderer->Enable(true);
  co_await frames(4);
  ShowMainObjects(true);
}

void ThrowableObject::ShowMainObjects(bool visible) const {
  for (const Ref<SceneObject>& object : mainObjects) {
    for (const Ref<Renderer>& renderer : object->FindAll<Renderer>()) renderer->Enable(visible);
  }
}

// Removes a thing that has flown out of the map and will never land.
Routine ThrowableObject::EndIfLost() {
  constexpr float longestFlight = 30;  // seconds
  co_await seconds(longestFlight);
  if (!m_hasLanded) Destroy(false);
}

void ThrowableObject::OnTriggerEnter(Collider& other) {
  if (m_destroyed) return;
  const auto player = other.Object().Root().Find<IGamePlayerController>();
  if (!IsLocal()) {
    if (!player) OnRemoteCollision();
    return;
  }
  if (player && player->IsCurrentPlayer()) return;
  m_hasLanded = true;
  OnLocalCollision(other);
}

void ThrowableObject::Destroy(bool isDelay) {
  if (m_destroyed || !IsLocal()) return;
  m_destroyed = true;
  StartRoutine(DestroyAfter(isDelay ? 2 : 0));
}

Routine ThrowableObject::DestroyAfter(int wait) {
  co_await frames(wait);
  Object().Find<NetObject>()->Call<&ThrowableObject::OnDestroyRPC>(To::All);
}

void ThrowableObject::OnDestroyRPC() {
  m_destroyed = true;
  OnDestroyed();
  if (IsLocal()) Object().Find<NetObject>()->DestroyForAll();
}

void ThrowableObject::ListCalls(Calls& calls) {
  calls.On<From::Controller, &ThrowableObject::SetForcePosition, &ThrowableObject::StopAllRPC,
           &ThrowableObject::OnDestroyRPC>();
}

}  // namespace game
