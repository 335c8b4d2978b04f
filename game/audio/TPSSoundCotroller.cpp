#include "game/audio/TPSSoundCotroller.h"

#include "game/audio/SoundController.h"
#include "game/player/PlayerControllersManager.h"
#include "game/presentation/AnimatorEvents.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/IWeaponController.h"

namespace game {
namespace {

constexpr std::string_view WeaponPrefix = "Weapon/";

}  // namespace

void TPSSoundCotroller::OnStart() {
  const auto registry = Object().Root().Find<PlayerControllersManager>();
  if (!registry) return;
  m_player = registry->GetController<IGamePlayerController>();
  if (m_player && m_player->IsCurrentPlayer()) return Destroy();
  m_soundController = Object().Find<SoundController>();
  // Sounds that animation clips ask for: steps, shots, reloading.
  const auto clips = Object().FindInChildren<PlayerAnimationEventsController>();
  if (clips) clips->OnMakeSound += {this, [this](const std::string& soundType) { MakeSound(soundType); }};
  const auto weapons = registry->GetController<IPlayerWeaponController>();
  if (!weapons) return;
  weapons->RemoteWeaponChanged += {this, &TPSSoundCotroller::OnWeaponChanged};
  if (weapons->CurrentWeapon()) OnWeaponChanged(*weapons->CurrentWeapon());
}

void TPSSoundCotroller::OnWeaponChanged(IWeaponController& weapon) {
  m_weaponSoundController = weapon.Object().Find<SoundController>();
}

void TPSSoundCotroller::MakeSound(std::string_view soundType) {
  const bool isOfWeapon = soundType.starts_with(WeaponPrefix);
  if (isOfWeapon) {
    if (m_player && m_player->IsDead()) return;  // the arms of the dead finish a reload
    soundType.remove_prefix(WeaponPrefix.size());
    soundType = soundType.substr(0, soundType.find('/'));
  }
  const Ref<SoundController>& controller = isOfWeapon ? m_weaponSoundController : m_soundController;
  if (controller) controller->MakeSound(soundType);
}

static const Registered<TPSSoundCotroller> registered;

}  // namespace game
