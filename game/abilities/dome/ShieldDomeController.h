#pragma once
#include "engine/net/NetObject.h"
#include "game/foundation/BaseGameObject.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace engine {
class Material;
}

namespace game {

struct ShieldDomeAbilityEffectContainer;

struct ShieldDomeSettings {
  float radius = 1, hitPoints = 1, lifetime = 1;  // metres, seconds
  bool blockForEveryone = false;                  // its owner's shots, too
};

// Keeps the shots of its owner's opponents out, until its time is over or it is shot to pieces. Its owner's client
// decides when that is.
class ShieldDomeController final : public BaseGameObject, public NetCreated, public NetState, public IDamageReceiver {
 public:
  static Ref<ShieldDomeController> Create(std::string_view prefabName, Vec3 at, const ShieldDomeSettings& settings);
  void Remove();  // by its owner's client

  void OnNetCreated(const NetValues& settings) override;
  void AddDamageFrom(const DamageMessage& hit) override;
  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;
  void OnFrame() override;

  static void Fields(auto&& field) {
    field(Names<&ShieldDomeController::m_stopCurrentHit>);
    field("shieldDomeEffectPreset", &ShieldDomeController::m_preset);
  }

 private:
  Ref<IGamePlayerController> OwnerPlayer() const;
  bool IsBlocking() const;
  void TakeSide();
  Routine Live();
  Routine Appear();
  Routine Disappear();
  void OnShot(const ShootInfo& shot);
  Routine Ripple(bool fromOutside);
  void SetHitPoints(float hitPoints);
  void MakeSound(std::string_view type) const;
  Material& Look() const;

  Ref<ShieldDomeAbilityEffectContainer> m_preset;
  bool m_stopCurrentHit = true;  // by the next shot
  ShieldDomeSettings m_settings;
  float m_currentHitPoints = 0, m_currentLifetime = 0;
  RoutineHandle m_hit;
};

}  // namespace game
