#pragma once
#include <cstdint>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class ParticleSystem;
}

namespace game {

enum class EffectType : std::uint8_t { Heal, SelfHeal, DustLeft, DustRight, JumpPad, Invulnerability, Dash, Stun };

// One effect on a character. The PlayerEffectController finds it by its type.
class PlayerEffectModel : public BaseGameObject {
 public:
  EffectType Type() const { return m_type; }
  virtual void Play();
  virtual void Stop();  // particles in the air end by themselves

  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&PlayerEffectModel::m_type, &PlayerEffectModel::m_particle>); }

 protected:
  Ref<ParticleSystem> Particle() const { return m_particle; }
  void ResetPosition();  // also resets the scale

 private:
  EffectType m_type = EffectType::Heal;
  Ref<ParticleSystem> m_particle;
  Vec3 m_position{0}, m_scale{1};  // of the object, as it was created
};

// An effect that fades in and out. Its shader learns from "_Custom" how far the fade is.
class JumpPadEffectModule : public PlayerEffectModel {
 public:
  void Play() override;
  void Stop() override;
  void StopCurrentTransition();

  static void Fields(auto&& field) {
    PlayerEffectModel::Fields(field);
    field(Names<&JumpPadEffectModule::m_startSpeed, &JumpPadEffectModule::m_stopSpeed>);
  }

 private:
  void Fade(float from, float to, float speed);
  Routine Transition(float from, float to, float speed);

  float m_startSpeed = 2, m_stopSpeed = 2;  // parts of the whole fade per second
  RoutineHandle m_currentTransition;
};

}  // namespace game
