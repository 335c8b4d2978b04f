#pragma once
#include <span>
#include <string_view>

#include "game/abilities/IGrenade.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/data/abilities/AbilityContainers.h"

namespace game {

struct GrenadeOutlineData;
struct PlayerModel;

// Explodes when it touches an enemy, or some time after it has touched anything else.
class GrenadeController : public ThrowableObject, public IGrenade {
 public:
  static Event<const GrenadeController&>& GrenadeCreated();  // raised for every grenade, once it flies

  bool HurtsFriends() const override { return frendlyFire; }
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = GrenadeController;
    ThrowableObject::Fields(field);
    field(Names<&T::preset, &T::frendlyFire, &T::particles, &T::meshGrenade, &T::outlineData,
                &T::effectDistanceRadiusPercent>);
  }

 protected:
  const GrenadeAbilityContainer& Preset() const { return dynamic_cast<const GrenadeAbilityContainer&>(*preset); }

  // Called on the thrower's client.
  virtual std::string_view ExplodesAt() const;                     // it explodes when it touches somebody with this tag
  virtual bool Affect(const PlayerModel& player, float distance);  // for each player in reach; true: counts as a hit
  void OnLocalCollision(Collider& other) override;
  void OnRemoteCollision() override { Bounce(); }

  virtual std::span<const std::string_view> ExplosionSounds() const;
  virtual void ShowReach() const {}
  void OnThrown() override;
  void OnDestroyed() override;

 private:
  void Bounce();
  void Explode();
  bool HasClearWay(Vec3 to) const;
  void ShowThroughWalls(Material& material) const;
  void Pulse(Material& material);

  Ref<ActiveAbility> preset;
  bool frendlyFire = false;
  Ref<SceneObject> particles;  // the effect of the explosion
  Ref<Renderer> meshGrenade;
  Ref<GrenadeOutlineData> outlineData;
  // Up to this height an explosion looks as on the ground. Despite the name it is a share of the grenade's radius.
  float effectDistanceRadiusPercent = 0.1f;
  double m_explosionTime = 0;  // 0: the grenade hasn't touched anything yet
  float m_animationTime = 0;   // how much of a pulse has passed, 0 to 1
};

}  // namespace game
