#pragma once
#include "game/presentation/PlayerEffectModel.h"

namespace game {

// Has other particles for a dash to the side.
class DashAbilityEffectModel final : public PlayerEffectModel {
 public:
  void PlayLeft() { PlaySide(m_leftEffect); }
  void PlayRight() { PlaySide(m_rightEffect); }
  void Stop() override;

  static void Fields(auto&& field) {
    using T = DashAbilityEffectModel;
    PlayerEffectModel::Fields(field);
    field(Names<&T::m_leftEffect, &T::m_rightEffect>);
  }

 private:
  void PlaySide(Ref<ParticleSystem> effect);

  Ref<ParticleSystem> m_leftEffect, m_rightEffect;
};

}  // namespace game
