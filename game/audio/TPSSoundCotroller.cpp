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

Routine TPSSoundCotroller::Bind() {
  const auto registry = Object().Root().Find<PlayerControllersManager>();
  if (!registry) co_return;
  const auto player = registry->GetController<IGamePlayerController>();
  if (player && player->IsCurrentPlayer()) {
    Destroy();
    co_return;
  }
  m_soundController = Object().Find<SoundController>();
  const auto weapons = registry->GetController<IPlayerWeaponController>();
  if (!weapons) co_return;
  weapons->RemoteWeaponChanged += {this, &TPSSoundCotroller::OnWeaponChanged};
  co_await until([weapons] { return !weapons || weapons->CurrentWeapon(); });
  if (!weapons) co_return;
  OnWeaponChanged(*weapons->CurrentWeapon());
  // What its clips call: steps, shots, reloading.
  const auto clips = Object().FindInChildren<PlayerAnimationEventsController>();
  if (clips) clips->OnMakeSound += {this, [this](const std::string& soundType) { MakeSound(soundType); }};
}

void TPSSoundCotroller::OnWeaponChanged(IWeaponController& weapon) {
  m_weaponSoundController = weapon.Object().Find<SoundController>();
}

void TPSSoundCotroller::MakeSound(std::string_view soundType) {
  const bool isOfWeapon = soundType.starts_with(WeaponPrefix);
  if (isOfWeapon) {
    soundType.remove_prefix(WeaponPrefix.size());
    soundType = soundType.substr(0, soundType.find('/'));
  }
  const Ref<SoundController>& controller = isOfWeapon ? m_weaponSoundController : m_soundController;
  if (controller) controller->MakeSound(soundType);
}

static const Registered<TPSSoundCotroller> registered;

}  // namespace game
