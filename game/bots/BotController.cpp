#include "game/bots/BotController.h"

#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "game/battle/IBattleModeController.h"
#include "game/bots/AbstractBehaviourTree.h"
#include "game/bots/BotHelper.h"
#include "game/bots/BotPool.h"
#include "game/bots/ChanceArray.h"
#include "game/bots/TestBotAnimation.h"
#include "game/foundation/ControllersManager.h"

namespace game {

BotController::BotController() = default;
BotController::~BotController() = default;

// A bot's body waits in the battle's pool until it is given a name and a side.
void BotController::OnNetCreated(const NetValues&) { Object().SetActive(false); }

Routine BotController::InitializationImpl() {
  m_player = Object().Find<IGamePlayerController>();
  m_feet = Object().Find<BotMoveController>();
  m_hands = Object().Find<BotWeaponController>();
  m_player->LocalPlayerGetsDamage += {this, &BotController::OnHurt};
  m_player->LocalPlayerRespawned += {this, &BotController::StartLife};
  co_return;
}

void BotController::OnPlayerInitialized() {
  const PlayerInitializationData& data = m_player->PlayerInitializationData();
  m_config = FindController<BotPool>()->ConfigFor(data);
  m_settings = data.BotSettings;
  if (FindController<IBattleModeController>()->CurrentMode() == GameModeType::Art) {  // artists only look at bots
    Object().Add<TestBotAnimation>();
    return;
  }
  m_tree = BotBehaviourFactory::ProduceTree(*this);
  StartLife(*m_player);
}

void BotController::OnPlayerUnInitialized() { m_tree.reset(); }

void BotController::StartLife(IGamePlayerController&) {
  m_life = {};
  m_hands->Rest();
  m_feet->TakePath();
}

void BotController::OnFrame() {
  if (!m_tree || !m_player->IsInitialized() || !m_player->IsControlable()) return;
  if (!IsBattleRunning()) return m_feet->Stand();
  if (m_player->IsDead()) return WaitForNextLife();
  // Without health but not dead, it has fallen while its master was silent: it lies there until its next life begins.
  if (m_player->IsStunned() || m_player->Health().hp <= 0) return m_feet->Stand();
  ForgetHiddenAttacker();
  m_tree->Act();
}

// Called by the master in each frame while the bot is dead. A waiting routine would end with the master's client, and
// the next master wouldn't bring the bot back.
void BotController::WaitForNextLife() {
  constexpr float Later = 2;    // seconds that bots stay dead longer than people
  constexpr float Remains = 5;  // seconds until the body of a bot that doesn't come back disappears
  const auto mode = FindController<IBattleModeController>();
  if (m_life.deadFor == 0) m_hands->Rest();
  m_life.deadFor += Clock::FrameTime();
  if (!m_settings.IsRespawn) {
    if (m_life.deadFor >= Remains) FindController<BotPool>()->DestroyBot(*m_player);
  } else if (m_life.deadFor >= mode->RespawnTime(m_player->CurrentPlayerModel()->Team) + Later) {
    m_life.deadFor = 0;
    m_player->TryRespawnLocalPlayer();
  }
}

void BotController::OnHurt(const PlayerDamageEventData& damage) {
  constexpr double Alarm = 2;   // seconds for which the bot counts as hurt
  constexpr double Glance = 1;  // seconds until the bot checks whether it still sees its attacker
  if (!WasHurt()) m_life.hurtUntil = Clock::Now() + Alarm;
  if (Attacker() || damage.Delaer == m_player) return;
  m_life.attacker = damage.Delaer;
  m_life.nextLook = Clock::Now() + Glance;
}

void BotController::ForgetHiddenAttacker() {
  if (!m_life.attacker || Clock::Now() < m_life.nextLook) return;
  m_life.nextLook = Clock::Now() + 1;
  if (!BotHelper::FindAim(*m_player, *m_life.attacker, Physics::Endless)) m_life.attacker = nullptr;
}

Ref<IGamePlayerController> BotController::Attacker() const {
  return m_life.attacker && !m_life.attacker->IsDead() ? m_life.attacker : nullptr;
}

bool BotController::WasHurt() const { return Clock::Now() < m_life.hurtUntil; }

bool BotController::HasHealthAbove(int percent) const {
  const PlayerHealth& health = m_player->Health();
  return float(health.hp) > float(health.maxHp) * float(percent) / 100;
}

BotShot BotController::DrawShot() {
  return BotShot{ChanceArray(m_config.chance_probability_hit, m_config.chance_headshot).Draw()};
}

static const Registered<BotController> registered;

}  // namespace game
