#pragma once
#include "engine/net/NetObject.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/life/HealthModifications.h"
#include "game/player/life/HealthSigns.h"
#include "game/player/life/HitLimits.h"
#include "game/player/life/Regeneration.h"
#include "game/session/room/PhotonMessages.h"

namespace game {

struct IBattleModeController;
struct IBattleSceneController;

// The life of a player: what hurts and heals it, how it dies and comes back. Every copy applies all damage to itself;
// the controllable one decides about death, and tells the others.
class LivingPlayer : public BaseGameObject,
                     public IGamePlayerController,
                     public IDamageReceiver,
                     public IHealed,
                     public NetState {
 public:
  SceneObject& Object() const final { return Component::Object(); }
  const PlayerHealth& Health() const override { return m_health; }
  bool IsDead() const override { return m_isDead; }
  bool IsStunned() const override { return m_isStunned; }
  bool IsInvisible() const override { return m_isInvisible; }

  void AddDamageFrom(const DamageMessage&) override;
  void AddHealthAndArmor(int hp, int armor) override;
  void SetHealthAndArmor(int hp, int armor) override;
  void ActivateImmortal(float absorbedShare, float seconds, bool showEffect) override;
  void ActivateInvisibility() override { SetInvisible(true); }
  void StopInvisibility() override { SetInvisible(false); }
  void TryStun() override;
  void TryRespawnLocalPlayer() override;
  void ResetPlayerOnStartMatch(int spawnIndex) override;

  void ListCalls(Calls& calls) override;
  void WriteState(ByteWriter& to) override;
  void ReadState(ByteReader& from) override;

 protected:
  static Ref<IBattleSceneController> Hub();
  static Ref<IBattleModeController> Mode();

  void SetFullHealth(int hp, int armor);  // also tells the other clients
  void RestoreHealth(int hp, int armor);
  void BeImmortalAfterSpawn();
  void ListenToAidKit();
  void OnPlayerKilled(const PlayerKilledData&);  // the report of this player's death
  void Live();                                   // called in each frame
  void RequestHealth(const Caller&);             // a remote call

  float m_lowHealthThreshold = 20;  // percent of full health, below which a player is near death

 private:
  void TellHit(IGamePlayerController& dealer, const DamageMessage&, int damage);
  void FallDead(IGamePlayerController& dealer, const DamageMessage&, int damage);
  void ConfirmKill(const PlayerWasKilledEventData&, const DamageMessage&);
  void Die(const PlayerWasKilledEventData&, int damage);
  void DieLocally(const PlayerWasKilledEventData&);
  Routine ShowDeath(PlayerDeathEventData record);

  void StartLife();
  void SetInvisible(bool);
  void ShowInvisibility();
  void ShowProtection();
  void SetRemotelyDead(bool);
  void StandUpRemotely();
  void Agree(int hp, int armor);  // takes over what the player's client says
  void Regenerate(float dt);
  void ShowImmortality(float seconds);

  // Remote calls, except SetStunned.
  void SetHealth(std::int16_t hp, std::int16_t maxHp, std::int16_t armor, std::int16_t maxArmor);
  void ApplyHeal(std::int16_t hp, std::int16_t armor, const Caller&) override;
  void SetStunStateRPC(std::int32_t netId, const Caller&);
  void SetStunned(bool stunned);
  void ActivateImmortalRPC(float seconds, float absorbedShare);
  void RemotePlayerRespawn();

  void SendHealth(Ref<RoomPlayer> onlyTo = {}) const;  // null: to all others

  PlayerHealth m_health;
  Regeneration m_regeneration;
  HealthSigns m_signs;
  HealthModifications m_healthModifications;
  HitLimits m_limits;
  bool m_isDead = false, m_isStunned = false, m_isInvisible = false;
  bool m_isProtected = false;  // as the state from the player's own client says
  bool m_hasFallen = false;    // this copy lies there: it has counted a deadly hit, or was told of the death
  double m_stunEnd = 0, m_healthChanged = 0;
  double m_revived = -1;  // when the player's client last told of a new life
  RoutineHandle m_dying, m_protection;
};

}  // namespace game
