#include "game/bots/DefaultBehaviour.h"

#include "game/bots/BotController.h"

namespace game {

void DefaultBehaviour::Act() {
  const bool mayFight = m_bot.CurrentBotPreset().IsActivateShoot;
  if (mayFight && (TakeCover() || DodgeAttack() || RetreatAttack() || Attack())) return;
  m_bot.HasHealthAbove(m_bot.Config().counter_attack_hp) ? Move() : m_bot.Feet().FollowPath();
}

bool DefaultBehaviour::TakeCover() {
  const bool isNearlyDead = m_bot.WasHurt() && !m_bot.HasHealthAbove(m_bot.Config().counter_attack_hp / 2);
  if (!isNearlyDead && !m_bot.Hands().IsReloading()) return false;
  const Ref<IGamePlayerController> enemy = m_bot.Hands().FindEnemy() ? m_bot.Hands().Enemy() : m_bot.Attacker();
  if (enemy) m_bot.Feet().Hide(enemy->Object().Position());
  m_bot.Hands().Attack();
  return m_bot.Feet().IsHiding();
}

bool DefaultBehaviour::DodgeAttack() {
  const Ref<IGamePlayerController> attacker = m_bot.Attacker();
  if (!attacker || !m_bot.WasHurt() || !m_bot.HasHealthAbove(m_bot.Config().counter_attack_hp)) return false;
  m_bot.Hands().TakeEnemy(attacker);
  m_bot.Feet().Fight(m_bot.Hands().Enemy()->Object().Position());
  m_bot.Hands().Attack();
  return true;
}

bool DefaultBehaviour::RetreatAttack() {
  const Ref<IGamePlayerController> attacker = m_bot.Attacker();
  if (!attacker || m_bot.HasHealthAbove(m_bot.Config().counter_attack_hp)) return false;
  m_bot.Hands().TakeEnemy(attacker);
  m_bot.Feet().FollowPath();
  m_bot.Hands().Attack();
  return true;
}

bool DefaultBehaviour::Attack() {
  if (!m_bot.Hands().FindEnemy()) return false;
  m_bot.Feet().Fight(m_bot.Hands().Enemy()->Object().Position());
  m_bot.Hands().Attack();
  return true;
}

void DefaultBehaviour::Move() { m_bot.Feet().FollowPath(); }

}  // namespace game
