#include "game/bots/DefaultBehaviour.h"

#include "game/bots/BotController.h"

namespace game {

void DefaultBehaviour::Act() {
  const bool mayFight = Bot().CurrentBotPreset().IsActivateShoot;
  if (mayFight && (TakeCover() || DodgeAttack() || RetreatAttack() || Attack())) return;
  Bot().HasHealthAbove(Bot().Config().counter_attack_hp) ? Move() : Bot().Feet().FollowPath();
}

bool DefaultBehaviour::TakeCover() {
  const bool isNearlyDead = Bot().WasHurt() && !Bot().HasHealthAbove(Bot().Config().counter_attack_hp / 2);
  if (!isNearlyDead && !Bot().Hands().IsReloading()) return false;
  const Ref<IGamePlayerController> enemy = Bot().Hands().FindEnemy() ? Bot().Hands().Enemy() : Bot().Attacker();
  if (enemy) Bot().Feet().Hide(enemy->Object().Position());
  Bot().Hands().Attack();
  return Bot().Feet().IsHiding();
}

bool DefaultBehaviour::DodgeAttack() {
  const Ref<IGamePlayerController> attacker = Bot().Attacker();
  if (!attacker || !Bot().WasHurt() || !Bot().HasHealthAbove(Bot().Config().counter_attack_hp)) return false;
  Bot().Hands().TakeEnemy(attacker);
  Bot().Feet().Fight(Bot().Hands().Enemy()->Object().Position());
  Bot().Hands().Attack();
  return true;
}

bool DefaultBehaviour::RetreatAttack() {
  const Ref<IGamePlayerController> attacker = Bot().Attacker();
  if (!attacker || Bot().HasHealthAbove(Bot().Config().counter_attack_hp)) return false;
  Bot().Hands().TakeEnemy(attacker);
  Bot().Feet().FollowPath();
  Bot().Hands().Attack();
  return true;
}

bool DefaultBehaviour::Attack() {
  if (!Bot().Hands().FindEnemy()) return false;
  Bot().Feet().Fight(Bot().Hands().Enemy()->Object().Position());
  Bot().Hands().Attack();
  return true;
}

void DefaultBehaviour::Move() { Bot().Feet().FollowPath(); }

}  // namespace game
