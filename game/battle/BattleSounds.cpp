#include <algorithm>
#include <string_view>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "game/audio/AudioHelper.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/BattleFinishedData.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/Objectives.h"
#include "game/data/ComboContainer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/Timers.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

constexpr std::string_view Group = "BattleSounds", Heartbeat = "Heartbeat";

void Play(std::string_view sound) { AudioHelper::playSound(Group, sound); }

// Sounds that tell the local player how the battle goes. They don't come from any place in the scene.
class BattleSounds final : public BaseGameObject {
 public:
  void OnCreate() override {
    for (const std::string_view group : {Group, Heartbeat})
      AudioHelper::loadAudioGroup(group, {.typeFolder = "Battle"});
    ControllersManager& registry = ControllersManager::Instance();
    Broadcaster::On<BattleStarted>() += {this, [] { Play("start"); }};
    Broadcaster::On<BattleFinished>() += {this, &BattleSounds::OnFinished};
    Broadcaster::On<LocalDamageMessageSended>() += {this, &BattleSounds::OnHit};
    Broadcaster::On<KillLocalEnemy>() += By(this, [](const KillLocalEnemy& kill) {
      if (kill.isMine) Play("kill");
    });
    Broadcaster::On<LocalPlayerComboMade>() += {this, &BattleSounds::OnCombo};
    registry.GetControllerOrWait<IStuffManager>({this, &BattleSounds::ListenToStuff});
    registry.GetControllerOrWait<IGamePlayerController>({this, &BattleSounds::ListenToPlayer});
    registry.GetControllerOrWait<IPlayerWeaponController>({this, &BattleSounds::ListenToWeapons});
    registry.GetControllerOrWait<ITimerController>(By(this, [this](Ref<ITimerController> timer) {
      timer->SecondTick += {this, &BattleSounds::OnSecond};
    }));
  }

  // Pickups that are collected all at once make one sound, which is richer the more there were.
  void OnFrame() override {
    constexpr double Apart = 0.12;  // seconds
    constexpr int Some = 3, Many = 8;
    const int collected = m_carried - m_heardOf;
    if (collected > 0 && Clock::Now() < m_nextPickup) return;
    m_heardOf = m_carried;
    if (collected <= 0) return;
    m_nextPickup = Clock::Now() + Apart;
    Play(collected < Some ? "pickup" : collected < Many ? "pickup_some" : "pickup_many");
  }

  void OnDestroy() override {
    for (const std::string_view group : {Group, Heartbeat}) AudioHelper::unloadAudioGroup(group);
  }

 private:
  void ListenToPlayer(Ref<IGamePlayerController> player) {
    player->LocalPlayerGetsDamage += {this, [](const PlayerDamageEventData&) { Play("hurt"); }};
    player->LocalPlayerNearDeathStateChanged += By(
        this, [](bool isNear) { isNear ? AudioHelper::playSound(Heartbeat, {}) : AudioHelper::StopSound(Heartbeat); });
    player->LocalPlayerStartDying += {this, [](const PlayerDeathEventData&) {
                                        AudioHelper::StopSound(Heartbeat);
                                        Play("death");
                                      }};
  }

  void ListenToWeapons(Ref<IPlayerWeaponController> weapons) {
    weapons->MainWeaponSelected += {this, &BattleSounds::OnWeaponSelected};
    weapons->MainWeaponAmmoChanged += {this, &BattleSounds::OnAmmoChanged};
    if (const Ref<IWeaponController> weapon = weapons->CurrentWeapon()) OnWeaponSelected(*weapon);
  }

  void ListenToStuff(Ref<IStuffManager> stuff) {
    stuff->LocalStuffCountUpdated += {this, [this](int carried) { m_carried = carried; }};
  }

  void OnHit(const LocalDamageMessageSended& hit) { Play(hit.isCritical ? "headshot" : "hit"); }

  // Praises a taken point, or a special kill like a headshot. A plain kill has its own sound.
  void OnCombo(const LocalPlayerComboMade& made) {
    if (std::ranges::any_of(made.combos, [](const ComboInfo& combo) { return combo.trigger != ComboType::Kill; }))
      Play("medal");
  }

  void OnFinished(const BattleFinished& battle) {
    constexpr std::string_view sounds[] = {"win", "lose", "draw"};
    AudioHelper::StopSound(Heartbeat);
    Play(sounds[static_cast<std::size_t>(battle.result->Result)]);
  }

  void OnWeaponSelected(IWeaponController& weapon) { m_lastAmmo = weapon.CurrentClipAmmo(); }

  // Warns if few rounds are left after a shot. It is a shot if the clip has lost exactly one round.
  void OnAmmoChanged(IWeaponController& weapon) {
    const int ammo = weapon.CurrentClipAmmo();
    if (std::exchange(m_lastAmmo, ammo) != ammo + 1) return;
    if (ammo == 0) return Play("empty");
    const int half = weapon.EquippedWeaponData().ServerContainer.Clip() / 2;  // the limit for small clips
    if (ammo <= std::min(weapon.Preset().lowAmmoVibrationAmmoCount, half)) Play("low_ammo");
  }

  void OnSecond() {
    constexpr float Countdown = 10, LastSeconds = 3;
    const auto mode = FindController<IBattleModeController>();
    if (!mode || !mode->IsBattleInProgress() || mode->TimeToEnd() > Countdown || mode->TimeToEnd() <= 0) return;
    Play(mode->TimeToEnd() > LastSeconds ? "countdown" : "last_seconds");
  }

  int m_lastAmmo = 0;  // rounds in the clip
  int m_carried = 0;   // pickups that the player carries
  int m_heardOf = 0;   // how many of these pickups have made their sound
  double m_nextPickup = 0;
};

const Registered<BattleSounds> registered;

}  // namespace
}  // namespace game
