#include "engine/core/Engine.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/IRadarInstance.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// Base of abilities that change the player for a while, and make it run faster meanwhile.
template <class Container> class TemporaryAbilityController : public ActiveAbilityController {
 public:
  float GetBonus(float baseSpeed) const override { return m_isOn ? Preset().speedBonus * baseSpeed : 0; }

 protected:
  const Container& Preset() const override { return PresetAs<Container>(); }
  virtual void Begin() = 0;
  virtual void End() {}

  void TryStop() {
    if (!m_isOn) return;
    m_isOn = false;
    Object().SetActive(false);
    EndApplyHandler();
    End();
  }

 private:
  bool StartApply() override {
    if (!ActiveAbilityController::StartApply()) return false;
    m_isOn = true;
    lastApplyTime = Clock::Now() + Preset().duration;
    Object().SetActive(true);
    MakeSound("Use");
    Begin();
    return true;
  }
  void OnUpdate() override {
    ActiveAbilityController::OnUpdate();
    if (lastApplyTime < Clock::Now()) TryStop();
  }

  bool m_isOn = false;
};

class InvincibilityAbilityController final : public TemporaryAbilityController<InvincibilityAbilityContainer> {
  void Begin() override {
    Owner().ActivateImmortal(Preset().percentDamageAbsorb, Preset().duration, /*showEffect=*/true);
  }
};

// Makes the player invisible until the time is over, or the player shoots, is hit or is found by a radar.
class InvisibilityAbilityController final : public TemporaryAbilityController<InvisibilityAbilityContainer> {
 public:
  void Init(IGamePlayerController& owner) override {
    TemporaryAbilityController::Init(owner);
    const auto stop = [this](auto&&...) { TryStop(); };
    owner.LocalPlayerGetsDamage += {this, stop};
    owner.LocalPlayerStartDying += {this, stop};
    if (const auto weapons = owner.PlayerWeaponController()) weapons->MainWeaponShot += {this, stop};
    if (const auto radar = owner.Object().Find<IRadarInstance>()) {
      radar->VisibilityStateChanged += By(this, [this](bool isVisible) {
        if (isVisible) TryStop();
      });
    }
  }

 private:
  void Begin() override { Owner().ActivateInvisibility(); }
  void End() override { Owner().StopInvisibility(); }
};

const Registered<InvincibilityAbilityController> registeredInvincibility;
const Registered<InvisibilityAbilityController> registeredInvisibility;

}  // namespace
}  // namespace game
