#pragma once
#include <span>
#include <string_view>

#include "game/abilities/IGrenade.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/data/abilities/AbilityContainers.h"

namespace game {

struct GrenadeOutlineData;
struct PlayerModel;

// Explodes at an enemy's touch, else some time after it has touched anything.
class GrenadeController : public ThrowableObject, public IGrenade {
 public:
  static Event<const GrenadeController&>& GrenadeCreated();  // everybody's, once it flies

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

  // On the thrower's client.
  virtual std::string_view ExplodesAt() const;                     // the tag of whom it explodes at the touch of
  virtual bool Affect(const PlayerModel& player, float distance);  // who is in its reach. Whether it hurt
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
  Ref<SceneObject> particles;  // of the explosion
  Ref<Renderer> meshGrenade;
  Ref<GrenadeOutlineData> outlineData;
  float effectDistanceRadiusPercent = 0.1f;  // of its radius: up to there the ground is near
  double m_explosionTime = 0;                // 0: it hasn't touched anything
  float m_animationTime = 0;                 // share of a pulse
};

}  // namespace game
