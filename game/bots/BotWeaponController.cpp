#include "game/bots/BotWeaponController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/battle/IBattleSceneController.h"
#include "game/bots/BotController.h"
#include "game/bots/BotHelper.h"
#include "game/foundation/ControllersManager.h"
#include "game/weapons/PlayerWeaponController.h"

namespace game {

Routine BotWeaponController::InitializationImpl() {
  m_bot = Object().Find<BotController>();
  m_weapons = Object().Find<IPlayerWeaponController>();
  co_return;
}

Ref<IGamePlayerController> BotWeaponController::Enemy() const {
  return m_enemy && !m_enemy->IsDead() ? m_enemy : nullptr;
}

void BotWeaponController::SetEnemy(Ref<IGamePlayerController> enemy) {
  m_enemy = enemy;
  m_bot->Feet().Watch(enemy);
}

void BotWeaponController::TakeEnemy(Ref<IGamePlayerController> enemy) {
  if (!Enemy()) SetEnemy(enemy);
}

void BotWeaponController::Rest() {
  SetEnemy(nullptr);
  if (const Ref<IWeaponController> gun = Gun()) gun->IsPressFire(false);
}

bool BotWeaponController::IsReloading() const { return Gun() && Gun()->IsReloading(); }

float BotWeaponController::EffectiveDistance() const {
  constexpr float Share = 0.6f;  // part of the gun's reach: the enemy may step back
  if (!Gun()) return 0;
  const ServerWeaponContainer& gun = Gun()->EquippedWeaponData().ServerContainer;
  return std::min(static_cast<float>(gun.EffectiveDistance()), Share * static_cast<float>(gun.MaxDistance()));
}

Ref<IWeaponController> BotWeaponController::Gun() const { return m_weapons ? m_weapons->CurrentWeapon() : nullptr; }

bool BotWeaponController::FindEnemy() {
  constexpr std::uint64_t Pause = 3;
  const auto turn = static_cast<std::uint64_t>(m_bot->Player().View()->netId);  // lets bots look in different frames
  const Ref<IGamePlayerController> enemy = Enemy();
  if ((Clock::Frame() + turn) % Pause != 0) return bool(enemy);
  SetEnemy(enemy && Sees(*enemy) ? enemy : LookAround());
  if (enemy && !Enemy()) m_bot->Feet().Chase(enemy->Object().Position());
  return bool(Enemy());
}

Ref<IGamePlayerController> BotWeaponController::LookAround() const {
  const IGamePlayerController& me = m_bot->Player();
  const auto hub = FindController<IBattleSceneController>();
  for (const Ref<PlayerModel>& other : hub->AllPlayerModels()) {
    if (!other->Controller || other->Controller->IsDead() || !AreOpponents(*me.CurrentPlayerModel(), *other)) continue;
    const float distance = glm::distance(me.Object().Position(), other->Controller->Object().Position());
    if (distance <= float(m_bot->Config().vision_distance) && Sees(*other->Controller)) return other->Controller;
  }
  return nullptr;
}

bool BotWeaponController::Sees(const IGamePlayerController& other) const {
  const float halfWidth = float(m_bot->Config().vision_angle) / 2;
  return m_bot->Feet().AngleTo(other.Object().Position()) < halfWidth && BotHelper::FindAim(m_bot->Player(), other);
}

void BotWeaponController::Attack() {
  constexpr float Aimed = 10;  // degrees that the bot's view may be off the enemy when it fires
  const Ref<IGamePlayerController> enemy = Enemy();
  const Ref<IWeaponController> gun = Gun();
  if (!enemy || !gun || !m_bot->CurrentBotPreset().IsActivateShoot) return;
  if (gun->CurrentClipAmmo() == 0 && gun->CurrentAmmo() == 0) gun->ResetAmmo();  // bots don't collect rounds
  const std::optional<Vec3> aim = BotHelper::FindAim(m_bot->Player(), *enemy);
  if (!aim || m_bot->Feet().AngleTo(*aim) > Aimed) return;
  const Vec3 eye = BotHelper::EyeOf(m_bot->Player());
  if (glm::distance(eye, *aim) > gun->EquippedWeaponData().ServerContainer.MaxDistance()) return;
  const bool hasFired = gun->UpdateCycle(
      {.isSeeEnemy = true, .isHighlightEnemy = true, .ray = {eye, Normalized(*aim - eye)}, .isActiveShoot = true});
  if (hasFired) m_bot->Player().View()->Call<&PlayerWeaponController::OnShowFirePushEffect>(To::All);
}

static const Registered<BotWeaponController> registered;

}  // namespace game
