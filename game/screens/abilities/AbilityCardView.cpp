#include "game/screens/abilities/AbilityCardView.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/render/Effects.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/data/IconContainers.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"

namespace game {

void AbilityCardView::Init(ActiveAbility& ability) {
  m_ability = ability;
  const Ref<IResourceManager> resources = TheGame::ioc().getClass<IResourceManager>();
  if (const Ref<Sprite> face = resources->GetResource<Sprite>(ability.CardSpriteName())) {
    constexpr float Scale = 0.1f;
    m_spriteRenderer->sprite = face;
    const Vec2 scale = Scale * m_size / face->pixels.size;
    Object().SetLocalScale({-scale.x, scale.y, Scale});  // mirrored: one looks at it from behind
  }
  m_abilityIcon->sprite = resources->GetResource<Sprite>(ability.IconName());
  m_levelIcon->sprite = m_levelIconsContainer->GetLevelSprite(ability.Level);
  m_nameText->text = m_headerText->text = Locale::TryGet(ability.displayName);
  m_descriptionText->text = Locale::TryGet(ability.description);
  m_backCanvasGroup->SetAlpha(0);

  PlayerState& player = Profile();
  player.OnDynamicInfoChanged += {this, &AbilityCardView::OnPlayerUpdated};
  OnPlayerUpdated(player.PlayerDynamicInfo());
}

void AbilityCardView::OnPlayerUpdated(const PlayerDynamicInfo& info) {
  m_isClosed = m_ability->IsClosed(info.Level);
  m_frontCanvasGroup->SetAlpha(m_isClosed ? 1 : 0);
  m_spriteRenderer->block.Set("_Desaturation", m_isClosed ? 1 : 0);
}

void AbilityCardView::SetFade(float toDark, float alpha) {
  m_spriteRenderer->color = Lerp(Color(), m_fadeColor, toDark);
  m_spriteRenderer->color.a = std::clamp(alpha, 0.0f, 1.0f);
  m_nameText->color = m_spriteRenderer->color;
  if (m_isClosed) m_frontCanvasGroup->SetAlpha(alpha);
}

void AbilityCardView::SetRotation(bool toBack, float speed) {
  if (toBack && m_ability->IsUnavailable) return;
  m_isRotated = toBack;
  m_animator->SetFloat("Speed", speed);
  m_animator->SetBool("Rotated", toBack);
}

void AbilityCardView::OnRotation() { m_backCanvasGroup->SetAlpha(m_isRotated ? 1 : 0); }

static const Registered<AbilityCardView> registered;

}  // namespace game
