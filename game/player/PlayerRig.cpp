#include "game/player/PlayerRig.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/CharacterInfoModel.h"

namespace game {

void SetPlayerTag(IGamePlayerController& player, std::string_view tag) {
  player.Object().tag = tag;
  const Ref<CharacterInfoModel> rig = player.CharacterInfo();
  if (!rig) return;
  if (rig->objectHead) rig->objectHead->tag = tag;
  for (const Ref<Collider>& collider : rig->shootingColliders) collider->Object().tag = tag;
}

void UpdatePlayerTeamState(IGamePlayerController& player) {
  const bool isEnemy = player.IsEnemy();
  const std::string_view side = player.IsCurrentPlayer() ? PlayerTags::LOCAL_PLAYER
                                : isEnemy                ? PlayerTags::ENEMY
                                                         : PlayerTags::FRIEND;
  player.Object().layer = Layers::Index(side);  // each side has a layer of its name
  SetPlayerTag(player, player.IsDead() ? PlayerTags::DEAD : side);
  player.eChangeTagPlayer.Raise(isEnemy);
}

void ShowEnemyGlow(IGamePlayerController& player, bool on) {
  const Ref<CharacterInfoModel> rig = player.CharacterInfo();
  if (!rig || !rig->enemyParticles) return;
  const bool isShown = on && rig->showEnemyParticles && player.IsEnemy() && !player.IsDead();
  rig->enemyParticles->Object().SetActive(isShown);
  if (isShown) rig->enemyParticles->Play();
}

// The body may be hidden before the sparks of the last hit end. So they leave the body's object while they play.
void ShowLastHit(IGamePlayerController& player) {
  const Ref<CharacterInfoModel> rig = player.CharacterInfo();
  if (!rig || !rig->lastHitParticles || !rig->lastHitParticles->Object().Parent()) return;
  const Ref<ParticleSystem> particles = rig->lastHitParticles;
  SceneObject& object = particles->Object();
  const Ref<SceneObject> home = object.Parent();
  const Vec3 place = object.LocalPosition();
  object.SetParent(nullptr);
  particles->StopAndClear();
  particles->Play();
  rig->Call(particles->duration / 2, [particles, home, place] {
    particles->Object().SetParent(home);
    particles->Object().SetLocalPosition(place);
  });
}

bool IsSeenFrom(const IGamePlayerController& player, Vec3 from, float distance, LayerMask layers) {
  const auto isFree = [&](Vec3 to) {
    constexpr float Beyond = 1.5f;  // the ray is this many times as long as the way to the player
    const float length = std::min(distance, glm::distance(from, to) * Beyond);
    const auto hit = Physics::Cast({from, to - from}, length, layers);
    return !hit || &hit->Object().Root() == &player.Object();
  };
  const Ref<CharacterInfoModel> rig = player.CharacterInfo();
  if (!rig) return false;
  if (isFree(rig->headPoint->Position())) return true;
  const Bounds body = rig->colliderAim->WorldBounds();
  return isFree(body.Middle());
}

}  // namespace game
