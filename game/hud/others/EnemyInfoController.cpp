#include "game/hud/others/EnemyInfoController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/abilities/IRadarInstance.h"
#include "game/battle/BattleEvents.h"
#include "game/data/IconContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Bus.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/gui/widgets/Pool.h"
#include "game/hud/others/BarDamageController.h"
#include "game/hud/others/PlayerMarks.h"
#include "game/hud/self/AnimatedBar.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

void EnemyInfoController::SetWidgetData(IGamePlayerController& player, Ref<Camera> eye) {
  m_player = player;
  m_eye = eye;
  m_isEnemy = player.IsEnemy();
  m_radarInstance = player.Object().Find<IRadarInstance>();
  m_labelName->text = player.NickName();
  m_labelName->color = m_isEnemy ? m_enemyColor : m_friendColor;

  m_armorBar->Init({player, &PlayerHealth::armor, &PlayerHealth::maxArmor}, m_isEnemy);
  m_hpBar->Init(
      {player, &PlayerHealth::hp, &PlayerHealth::maxHp, /*mayFall=*/[this] { return m_armorBar->IsAtRest(); }},
      m_isEnemy);
  m_friendHPBar->Init(player);
  m_playerStuffCountView->Init(player);
  SetAvatar();
  Listen();
  Place();
}

void EnemyInfoController::Listen() {
  m_player->AvatarUpdated += {this, &EnemyInfoController::SetAvatar};
  m_player->PlayerHealthUpdated += {this, &EnemyInfoController::UpdateBars};
  m_player->InvisibilityChanged += {this, [this](bool isInvisible) { m_hasVanished = isInvisible; }};
  m_player->DamageDealedToRemotePlayer += {this, &EnemyInfoController::ShowDamage};
  Bus::On<FocusChanged>() += {this, &EnemyInfoController::OnFocus};
  // From one to the next there is no event above.
  if (const auto weapons = FindController<IPlayerWeaponController>()) {
    weapons->FocusPlayerChagned +=
        {this, [this](IGamePlayerController& player) { m_isInFocus = Ref(player) == m_player; }};
  }
}

void EnemyInfoController::OnFocus(const FocusChanged& focus) { m_isInFocus = focus.enemy && focus.enemy == m_player; }

void EnemyInfoController::OnFrame() {
  if (!m_player || !m_eye) return Object().Destroy();
  if (!m_player->IsDead()) m_killedAt = Clock::Now();
  if (m_isInFocus) m_lastTimeInFocus = Clock::Now();
  m_globalCanvasGroup->SetAlpha(IsWanted() ? 1 : 0);
  if (m_globalCanvasGroup->Alpha() > 0) Place();
}

bool EnemyInfoController::IsWanted() const {
  constexpr double StaysAfterDeath = 1;  // seconds
  const Vec3 way = m_player->Object().Position() - m_eye->Object().Position();
  if (glm::dot(way, m_eye->Object().Forward()) <= 0 || Clock::Now() > m_killedAt + StaysAfterDeath) return false;
  if (m_isEnemy && m_hasVanished) return false;
  return !m_isEnemy || Clock::Now() < m_lastTimeInFocus + m_liveTime ||
         (m_radarInstance && m_radarInstance->IsMarked());
}

void EnemyInfoController::Place() {
  constexpr int RayEvery = 8;  // frames: walls don't come and go
  if ((Clock::Frame() + Id()) % RayEvery == 0) m_isVisible = m_player->IsVisible();
  const Ref<CharacterInfoModel> body = m_player->CharacterInfo();
  const Vec3 at = (body ? body->bodyPoint->Position() : m_player->Object().Position()) + Vec3(0, m_positionY, 0);
  constexpr float ClockAndOwnHeight = 195;  // canvas units: of somebody near one would read neither time nor name
  const UiRect& canvas = *RectOf(*Object().Parent());
  const Vec2 place = UIUtils::WorldToCanvas(canvas, at, *m_eye);
  RectOf(Object())->SetAnchoredPosition({place.x, std::min(place.y, canvas.Size().y / 2 - ClockAndOwnHeight)});

  const float distance = glm::distance(at, m_eye->Object().Position());
  const float size = 1 - distance * m_distanceMultiplyer / m_maxDistance;
  Object().SetLocalScale(Vec3(std::clamp(size, m_minSize, 1.0f)));
  m_friendPlayerInfoWrapper->SetAlpha(!m_isEnemy && !m_isVisible ? 1 : 0);
  m_playerWeaponInfoCanvasGroup->SetAlpha(IsReloadShown(distance) ? 1 : 0);
}

bool EnemyInfoController::IsShown() const { return m_player && m_eye && m_globalCanvasGroup->Alpha() > 0; }

Ref<Text> EnemyInfoController::Carried() const { return m_playerStuffCountView->Count(); }

float EnemyInfoController::Distance() const {
  return glm::distance(m_player->Object().Position(), m_eye->Object().Position());
}

bool EnemyInfoController::IsReloadShown(float distance) const {
  if (distance > (m_isVisible ? m_reloadingAnimationDistanceWithLOS : m_reloadingAnimationDistanceWithoutLOS))
    return false;
  const Ref<IPlayerWeaponController> weapons = m_player->PlayerWeaponController();
  const Ref<IWeaponController> weapon = weapons ? weapons->CurrentWeapon() : nullptr;
  return weapon && weapon->IsReloading() && !m_player->IsDead();
}

void EnemyInfoController::UpdateBars(bool animate) {
  m_hpBar->UpdateBar(animate);
  m_armorBar->UpdateBar(animate);
  m_friendHPBar->UpdateBar();
}

void EnemyInfoController::SetAvatar() {
  m_friendHPBar->Avatar()->sprite = m_avatarCollection->At(m_player->CurrentAvatarIndex());
}

void EnemyInfoController::ShowDamage(const RemotePlayerDamageDealEventData& hit) {
  constexpr double Pause = 0.6;  // seconds: what follows sooner is one burst, and adds up. A number stays longer
  const bool goesOn = m_burst.number && Clock::Now() < m_burst.last + Pause;
  if (goesOn) PoolManager::Unspawn(m_burst.number->Object());
  const UiRect& canvas = *RectOf(*Object().Parent());
  auto& number = PoolManager::GetPool(*m_damageLabel).SpawnInParent<BarDamageController>(canvas.Object());
  m_burst = {number, hit.Damage + (goesOn ? m_burst.damage : 0), Clock::Now()};
  number.Show({m_burst.damage, hit.IsCritical, m_player->Health().armor > 0},
              m_player->Object().Position() + Vec3(0, m_positionY, 0), *m_eye);
}

static const Registered<EnemyInfoController> registered;

}  // namespace game
