#include <algorithm>

#include "engine/core/Engine.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

enum class SpinReason { Shooted, Pressing, InAutoAimZone, PressingOrInAutoAimZone, RemoteOnShot };

// Turns a part of the gun: faster and faster while its SpinReason lasts, and then slower until the part stands still.
class WeaponPartRotator final : public BaseGameObject {
 public:
  void OnCreate() override {
    using enum SpinReason;
    WeaponController& weapon = *Object().Find<WeaponController>();
    if (m_eventType == Shooted) weapon.Shooted += {this, [this] { Push(1); }};
    if (m_eventType == RemoteOnShot) weapon.ShootedRemotely += {this, [this] { Push(1); }};
    weapon.Updaed += By(this, [this](bool isInZone, bool isPressed) {
      const bool spins = (isInZone && m_eventType != Pressing) || (isPressed && m_eventType != InAutoAimZone);
      const bool isAsked = m_eventType != Shooted && m_eventType != RemoteOnShot;
      if (spins && isAsked) Push(60 * Clock::FrameTime());
    });
  }

  void OnEnable() override { m_inertia = 0; }

  void OnFrame() override {
    const float time = Clock::FrameTime();
    m_target->SetLocalRotation(m_target->LocalRotation() * FromEuler(m_rotation * (m_inertia * time)));
    if (Clock::Now() > m_coolingTime) m_inertia = MoveTowards(m_inertia, 0, inertiaColldownSpeed * time);
  }

  static void Fields(auto&& field) {
    using T = WeaponPartRotator;
    field(Names<&T::m_eventType, &T::m_target, &T::m_rotation>);
    field(Names<&T::inertiaPerStep, &T::inertiaColldownSpeed, &T::inertiaCooldownTimeout, &T::maxInertia>);
  }

 private:
  void Push(float steps) {
    m_inertia = std::min(m_inertia + inertiaPerStep * steps, maxInertia);
    m_coolingTime = Clock::Now() + inertiaCooldownTimeout;
  }

  SpinReason m_eventType = SpinReason::Shooted;
  Ref<SceneObject> m_target;
  Vec3 m_rotation{0};           // degrees per second, to be multiplied by the inertia
  float inertiaPerStep = 0.5f;  // added with each shot; if m_eventType isn't a shot, each 1/60 s while it lasts
  float maxInertia = 100;
  float inertiaColldownSpeed = 10;      // per second
  float inertiaCooldownTimeout = 0.1f;  // seconds from the last Push until the part slows down

  float m_inertia = 0;
  double m_coolingTime = 0;
};

const Registered<WeaponPartRotator> registered;

}  // namespace
}  // namespace game
