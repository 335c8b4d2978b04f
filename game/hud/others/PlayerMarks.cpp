#include "game/hud/others/PlayerMarks.h"

#include <algorithm>
#include <string>

#include "engine/animation/Animator.h"
#include "engine/net/NetObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/Objectives.h"
#include "game/foundation/ControllersManager.h"
#include "game/hud/IBattleWidget.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/life/PlayerHealth.h"

namespace game {

void AnimatedAvatarBarController::Init(IGamePlayerController& player) {
  m_player = player;
  UpdateBar();
}

void AnimatedAvatarBarController::UpdateBar() {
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

void PlayerStuffCountView::Init(IGamePlayerController& player) {
  m_player = player;
  m_stuffManager = FindController<IStuffManager>();
}

Ref<Text> PlayerStuffCountView::Count() const { return m_group->Alpha() > 0 ? m_text : nullptr; }

void PlayerStuffCountView::OnFrame() {
  if (!m_stuffManager || !m_player) return;
  const int count = m_stuffManager->CountOf(m_player->View()->Owner());
  const bool stands = count > m_stuffManager->LocalPlayerStuffCount() && HasMost(count);
  m_text->text = std::to_string(count);
  m_text->color = !stands ? m_defaultColor : m_player->IsEnemy() ? m_enemyColor : m_friendColor;
  m_group->SetAlpha(!m_player->IsDead() && (stands || m_player->IsVisible()) ? 1 : 0);
}

bool PlayerStuffCountView::HasMost(int count) const {
  const auto battle = FindController<IBattleSceneController>();
  return battle && std::ranges::none_of(battle->AllPlayerModels(), [&](const Ref<PlayerModel>& player) {
           return player->PhotonView && m_stuffManager->CountOf(player->PhotonView->Owner()) > count;
         });
}

static const Registered<AnimatedAvatarBarController> registeredAvatar;
static const Registered<PlayerStuffCountView> registeredStuff;

namespace {

// What oneself carries.
class StuffCountView final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController&) override {
    const auto stuff = FindController<IStuffManager>();
    Object().SetActive(bool(stuff));
    if (!stuff) return;
    stuff->LocalStuffCountUpdated += {this, &StuffCountView::UpdateCount};
    UpdateCount(stuff->LocalPlayerStuffCount());
  }
  static void Fields(auto&& field) {
    field(Names<&StuffCountView::m_countText, &StuffCountView::m_lost, &StuffCountView::m_lostText>);
  }

 private:
  void UpdateCount(int count) {
    const int lost = std::exchange(m_count, count) - count;
    m_countText->text = std::to_string(count);
    if (lost <= 0) return;
    m_lostText->text = std::to_string(-lost);
    m_lost->SetTrigger("Show");
  }
  Ref<Text> m_countText, m_lostText;
  Ref<Animator> m_lost;
  int m_count = 0;
};
const Registered<StuffCountView> registeredOwn;

}  // namespace
}  // namespace game
