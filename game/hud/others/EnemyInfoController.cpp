#include "game/hud/others/EnemyInfoController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/abilities/IRadarInstance.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/Objectives.h"
#include "game/data/IconContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/gui/widgets/Pool.h"
#include "game/hud/others/BarDamageController.h"
#include "game/hud/self/AnimatedBar.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

// A friend's portrait, coloured by the friend's health.
class AnimatedAvatarBarController final : public Component {
 public:
  void Init(IGamePlayerController& player) {
    m_player = player;
    UpdateBar();
  }
  void UpdateBar() {
    if (!m_player) return;
    const PlayerHealth& health = m_player->Health();
    const float lost = health.maxHp > 0 ? 1 - static_cast<float>(health.hp) / health.maxHp : 1;
    const bool wasDead = std::exchange(m_isDead, lost >= 1);
    m_bar->color = m_isDead       ? m_deathColor
                   : lost <= 0.5f ? Lerp(m_startColor, m_middleColor, lost * 2)
                                  : Lerp(m_middleColor, m_endColor, lost * 2 - 1);
    m_avatar->color = m_isDead ? m_deathAvatarColor : m_liveAvatarColor;
    if (m_isDead && !wasDead) m_deathAnimator->SetTrigger("Show");
    if (!m_isDead && wasDead) m_deathAnimator->Rebind();
  }
  Ref<Image> Avatar() const { return m_avatar; }

  static void Fields(auto&& field) {
    using T = AnimatedAvatarBarController;
    field(Names<&T::m_bar, &T::m_avatar, &T::m_startColor, &T::m_middleColor, &T::m_endColor, &T::m_deathColor,
                &T::m_liveAvatarColor, &T::m_deathAvatarColor, &T::m_deathAnimator>);
  }

 private:
  Ref<Image> m_bar, m_avatar;
  Color m_startColor, m_middleColor, m_endColor, m_deathColor{0, 0, 0, 1}, m_liveAvatarColor, m_deathAvatarColor;
  Ref<Animator> m_deathAnimator;
  Ref<IGamePlayerController> m_player;
  bool m_isDead = false;
};
static const Registered<AnimatedAvatarBarController> registeredAvatar;

// The number of things that a player carries. That of the player who carries most is seen through walls.
class PlayerStuffCountView final : public Component {
 public:
  void Init(IGamePlayerController& player) {
    m_player = player;
    m_stuffManager = FindController<IStuffManager>();
  }
  Ref<Text> Count() const { return m_group->Alpha() > 0 ? m_text : nullptr; }  // null: it is hidden
  // Whether this player is alive, carries more than the local player, and nobody carries more.
  bool StandsOut() const {
    if (!m_stuffManager || !m_player || m_player->IsDead()) return false;
    return Carried() > m_stuffManager->LocalPlayerStuffCount() && HasMost(Carried());
  }

  void OnFrame() override {
    if (!m_stuffManager || !m_player) return;
    const bool stands = StandsOut();
    m_text->text = std::to_string(Carried());
    m_text->color = !stands ? m_defaultColor : m_player->IsEnemy() ? m_enemyColor : m_friendColor;
    m_group->SetAlpha(stands || (!m_player->IsDead() && m_player->IsVisible()) ? 1 : 0);
  }
  static void Fields(auto&& field) {
    using T = PlayerStuffCountView;
    field(Names<&T::m_group, &T::m_text, &T::m_defaultColor, &T::m_friendColor, &T::m_enemyColor>);
  }

 private:
  // 0 for bots. Their owner is the player whose client runs them, so CountOf would give what that player carries.
  int Carried() const { return m_player->IsPlayer() ? m_stuffManager->CountOf(m_player->View()->Owner()) : 0; }
  bool HasMost(int count) const {
    const auto battle = FindController<IBattleSceneController>();
    return battle && std::ranges::none_of(battle->AllPlayerModels(), [&](const Ref<PlayerModel>& player) {
             return player->PhotonView && m_stuffManager->CountOf(player->PhotonView->Owner()) > count;
           });
  }

  Ref<CanvasGroup> m_group;
  Ref<Text> m_text;
  Color m_defaultColor, m_friendColor, m_enemyColor;
  Ref<IStuffManager> m_stuffManager;
  Ref<IGamePlayerController> m_player;
};
static const Registered<PlayerStuffCountView> registeredStuff;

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
  if (m_isEnemy) {  // an enemy may show this number alone, so it takes the place that a friend's portrait has
    const Vec2 portrait = RectOf(m_friendPlayerInfoWrapper->Object())->AnchoredPosition();
    RectOf(m_playerStuffCountView->Object())->SetAnchoredPosition(portrait);
    PoolManager::GetPool(*m_damageLabel).Allocate(1);  // making the first number later, in a fight, would cost a frame
  }
  SetAvatar();
  Listen();
  OnFrame();  // the template shows name and health: hides them until they are wanted
}

void EnemyInfoController::Listen() {
  m_player->AvatarUpdated += {this, &EnemyInfoController::SetAvatar};
  m_player->PlayerHealthUpdated += {this, &EnemyInfoController::UpdateBars};
  m_player->DamageDealedToRemotePlayer += {this, &EnemyInfoController::ShowDamage};
  Broadcaster::On<SetPlayerInFocus>() += {this, &EnemyInfoController::OnFocus};
  // Listens to the guns, too: SetPlayerInFocus isn't raised if the crosshair goes straight from one player to another.
  if (const auto weapons = FindController<IPlayerWeaponController>()) {
    weapons->FocusPlayerChagned +=
        {this, [this](IGamePlayerController& player) { m_isInFocus = Ref(player) == m_player; }};
  }
}

void EnemyInfoController::OnFocus(const SetPlayerInFocus& focus) {
  m_isInFocus = focus.enemy && focus.enemy == m_player;
}

void EnemyInfoController::OnFrame() {
  if (!m_player || !m_eye) return Object().Destroy();
  // A player killed on this client is tagged as dead at once, but IsDead() only when that player's own client says so.
  const bool lives = !m_player->IsDead() && m_player->Object().tag != PlayerTags::DEAD;
  if (lives) m_killedAt = Clock::Now();
  if (lives && m_isInFocus && m_player->IsVisible()) m_lastTimeInFocus = Clock::Now();
  m_globalCanvasGroup->SetAlpha(IsWanted() ? 1 : 0);
  m_playerInfoWrapper->SetAlpha(IsNamed() ? 1 : 0);
  if (m_globalCanvasGroup->Alpha() > 0) Place();
}

bool EnemyInfoController::IsWanted() const {
  constexpr double StaysAfterDeath = 1;  // seconds that the signs stay over a dead player
  const Vec3 way = m_player->Object().Position() - m_eye->Object().Position();
  if (glm::dot(way, m_eye->Object().Forward()) <= 0 || Clock::Now() > m_killedAt + StaysAfterDeath) return false;
  if (m_isEnemy && m_player->IsInvisible()) return false;
  return IsNamed() || m_playerStuffCountView->StandsOut();
}

bool EnemyInfoController::IsNamed() const {
  return !m_isEnemy || Clock::Now() < m_lastTimeInFocus + m_liveTime ||
         (m_radarInstance && m_radarInstance->IsMarked());
}

void EnemyInfoController::Place() {
  constexpr int RayEvery = 8;  // frames between two checks whether the player is visible
  if ((Clock::Frame() + Id()) % RayEvery == 0) m_isVisible = m_player->IsVisible();
  const Ref<CharacterInfoModel> body = m_player->CharacterInfo();
  const Vec3 at = (body ? body->bodyPoint->Position() : m_player->Object().Position()) + Vec3(0, m_positionY, 0);
  constexpr float ClockAndOwnHeight = 195;  // canvas units from the top: room for the clock and the largest signs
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

Ref<Text> EnemyInfoController::Name() const { return m_playerInfoWrapper->Alpha() > 0 ? m_labelName : nullptr; }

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
  constexpr double Pause = 0.6;  // seconds; hits that are less than this apart add up to one number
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
