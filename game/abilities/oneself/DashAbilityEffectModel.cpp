#include "game/abilities/oneself/DashAbilityEffectModel.h"

#include "engine/render/ParticleSystem.h"

namespace game {

void DashAbilityEffectModel::PlaySide(Ref<ParticleSystem> effect) {
  ResetPosition();
  if (effect) effect->Play();
}

void DashAbilityEffectModel::Stop() {
  PlayerEffectModel::Stop();
  for (const Ref<ParticleSystem>& effect : {m_leftEffect, m_rightEffect}) {
    if (effect) effect->Stop();
  }
}

static const Registered<DashAbilityEffectModel> registered;

}  // namespace game
