#include "game/weapons/hands/Crosshair.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/PlayerTags.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

constexpr float Reach = 1000;  // metres

// Invisible players don't count: the crosshair mustn't give them away.
bool IsEnemy(const SceneObject& root) {
  const auto player = root.Find<IGamePlayerController>();
  return (root.tag == PlayerTags::ENEMY || root.tag == PlayerTags::LOCAL_PLAYER) && !(player && player->IsInvisible());
}

bool IsEnemyBehind(const Ray& ray) {
  return std::ranges::any_of(Physics::CastAll(ray, Reach, WeaponController::ShootableLayers()),
                             [](const RayHit& hit) { return IsEnemy(hit.Object().Root()); });
}

}  // namespace

bool Crosshair::IsHighlighted() const { return m_isOnEnemy || m_fixedTimeDrop > Clock::Now(); }

PlayerWeaponState Crosshair::Look(const Ray& ray, const IWeaponController& weapon, bool isAutoShoot) {
  PlayerWeaponState state{.autoAimIndicatorVisible = isAutoShoot && weapon.Preset().useAimIndicator};
  m_isOnEnemy = false;
  m_dist = 0;
  const auto hit = Physics::Cast(ray, Reach, WeaponController::ShootableLayers());
  if (!hit) return state;
  state.hitDistance = hit->distance;
  const SceneObject& root = hit->Object().Root();
  if (&root == &m_owner.PlayerController()->Object()) return state;

  m_dist = hit->distance;
  m_isOnEnemy = IsEnemy(root);
  m_isAimOnEnemy = m_isOnEnemy || (root.tag == PlayerTags::ENEMY_SHIELD && IsEnemyBehind(ray));
  const bool isSomebody = m_isOnEnemy || root.tag == PlayerTags::FRIEND;
  const auto player = isSomebody ? root.Find<IGamePlayerController>() : nullptr;
  Focus(player);
  if (!m_isOnEnemy) return state;
  state.focusedEnemy = player;
  const bool isTooFar =
      weapon.Preset().isDistanceBlockOn && hit->distance > weapon.EquippedWeaponData().ServerContainer.MaxDistance();
  if (isTooFar) {
    if (isAutoShoot) state.crosshairState = CrosshairState::DistanceBlock;
    return state;
  }
  const float keeps = weapon.Preset().timeToDropAim;
  m_fixedTimeDrop = keeps > 0 ? Clock::Now() + keeps : -1;
  state.crosshairState = CrosshairState::Enemy;
  return state;
}

void Crosshair::Focus(Ref<IGamePlayerController> player) {
  if (!player) return SetFocusState(false);
  const bool isAnother = m_lastPlayerInFocus && m_lastPlayerInFocus != player;
  m_lastPlayerInFocus = player;
  if (isAnother) m_owner.FocusPlayerChagned.Raise(*player);
  SetFocusState(true);
}

void Crosshair::SetFocusState(bool isInFocus) {
  if (std::exchange(m_isInFocus, isInFocus) == isInFocus) return;
  Broadcaster::Raise(SetPlayerInFocus{isInFocus ? m_lastPlayerInFocus : nullptr});
}

}  // namespace game
