#include <gtest/gtest.h>

#include "engine/audio/Recording.h"
#include "engine/audio/Sounds.h"
#include "game/audio/AudioHelper.h"
#include "game/audio/SoundController.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/BattleFinishedData.h"
#include "game/battle/Objectives.h"
#include "game/player/records/PlayerData.h"
#include "game/presentation/AnimatorEvents.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct TestStuff final : Tracked, IStuffManager {
  int CountOf(Actor) const override { return 0; }
  int LocalPlayerStuffCount() const override { return 0; }
};

TEST(BattleSounds, TellHowItGoesForOneself) {
  TestBattle battle{R"("PlayerWeaponController": {})"};
  TestStuff stuff;
  for (const Ref<Tracked> controller : {Ref<Tracked>(battle.me), Ref<Tracked>(stuff)})
    ControllersManager::Instance().AddController(controller);
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  battle.scene.Frames(2);
  AudioHelper::changeMusicVolume(0);
  SceneObject& sounds = SceneObject::Create("Sounds");
  for (const char* part : {"TimerController", "BattleSounds"}) sounds.Add(part);
  battle.scene.Frames(2);
  // Whether one hears the sound `name`: all others are silenced.
  const auto isHeardAfter = [&](std::string_view name, const auto& happens) {
    for (const Ref<SoundGroup>& group : Scenes::FindAll<SoundGroup>())
      for (Variation& sound : group->variations) sound.volume = sound.name == name ? 1 : 0;
    const Recording recording;
    happens();
    battle.scene.Run(4);
    return std::ranges::max(recording.Samples()) > 0.001f;
  };
  const auto isHeard = [&](std::string_view name, const auto& event) {
    return isHeardAfter(name, [&] { Broadcaster::Raise(event); });
  };
  for (const bool isMine : {true, false}) EXPECT_EQ(isHeard("kill", KillLocalEnemy{isMine, {}}), isMine);
  for (const ComboType deed : {ComboType::Kill, ComboType::Headshot}) {
    const std::vector<ComboInfo> combos{{.trigger = deed}};
    EXPECT_EQ(isHeard("medal", LocalPlayerComboMade{combos}), deed != ComboType::Kill);
  }
  BattleFinishedData result;
  for (const bool isWon : {true, false}) {
    result.Result = isWon ? BattleFinishedData::MatchResult::Win : BattleFinishedData::MatchResult::Fail;
    EXPECT_EQ(isHeard("win", BattleFinished{Ref<BattleFinishedData>(result)}), isWon);
    EXPECT_EQ(isHeard("lose", BattleFinished{Ref<BattleFinishedData>(result)}), !isWon);
  }
  result.Result = BattleFinishedData::MatchResult::Draw;
  EXPECT_TRUE(isHeard("draw", BattleFinished{Ref<BattleFinishedData>(result)}));
  for (const auto& [left, hasEnded] : {std::pair(60.0f, false), {9.0f, true}, {9.0f, false}}) {
    battle.mode.timeToEnd = left;
    battle.mode.hasEnded = hasEnded;
    EXPECT_EQ(isHeard("countdown", BattleStarted{battle.mode.mode}), left < 10 && !hasEnded);
  }
  battle.mode.timeToEnd = 3;
  EXPECT_TRUE(isHeard("last_seconds", BattleStarted{battle.mode.mode}));
  battle.mode.timeToEnd = 60;
  for (const bool isHead : {true, false}) {
    const LocalDamageMessageSended hit{34, isHead, WeaponSlotType::MainPrimary};
    EXPECT_EQ(isHeard("headshot", hit), isHead);
    EXPECT_EQ(isHeard("hit", hit), !isHead);
  }
  EXPECT_TRUE(isHeard("start", BattleStarted{battle.mode.mode}));
  EXPECT_TRUE(isHeardAfter("hurt", [&] { battle.me->LocalPlayerGetsDamage.Raise({}); }));
  EXPECT_TRUE(isHeardAfter("death", [&] { battle.me->LocalPlayerStartDying.Raise({}); }));
  constexpr std::string_view beat = "1";  // the heartbeat's name in its own sound group
  Event<bool>& nearDeath = battle.me->LocalPlayerNearDeathStateChanged;
  EXPECT_TRUE(isHeardAfter(beat, [&] { nearDeath.Raise(true); }));
  battle.scene.Run(2.2);
  EXPECT_TRUE(isHeardAfter(beat, [] {})) << "health takes up to 7 seconds to come back";
  EXPECT_FALSE(isHeardAfter(beat, [&] { nearDeath.Raise(true), nearDeath.Raise(false); }));
  const auto die = [&] { nearDeath.Raise(true), battle.me->LocalPlayerStartDying.Raise({}); };
  EXPECT_FALSE(isHeardAfter(beat, die)) << "nobody's heart beats on";
  const auto finish = [&] {
    nearDeath.Raise(true), Broadcaster::Raise(BattleFinished{Ref<BattleFinishedData>(result)});
  };
  EXPECT_FALSE(isHeardAfter(beat, finish)) << "nobody is in danger any more";
  for (const int carried : {1, 2})
    EXPECT_TRUE(isHeardAfter("pickup", [&] { stuff.LocalStuffCountUpdated.Raise(carried); })) << carried;
  const auto runIntoAHeap = [&] {
    for (int carried = 3; carried < 20; carried += 2, battle.scene.Frames())
      stuff.LocalStuffCountUpdated.Raise(carried);
  };
  EXPECT_TRUE(isHeardAfter("pickup_many", runIntoAHeap)) << "all at once";
  EXPECT_TRUE(isHeardAfter("pickup_some", [&] { stuff.LocalStuffCountUpdated.Raise(23); })) << "four more";
  stuff.LocalStuffCountUpdated.Raise(0);
  battle.scene.Frames();
  EXPECT_TRUE(isHeardAfter("pickup", [&] { stuff.LocalStuffCountUpdated.Raise(1); })) << "who has died begins anew";
  battle.me->LocalPlayerRespawned.Raise(*battle.me);  // back to life: the dead can't change guns
  const Ref<IPlayerWeaponController> weapons = battle.me->PlayerWeaponController();
  IWeaponController &gun = *weapons->CurrentWeapon(), &other = *weapons->MainWeapons()[1];
  gun.TryChangeAmmo(2 - gun.CurrentClipAmmo());
  for (const char* sound : {"low_ammo", "empty"})
    EXPECT_TRUE(isHeardAfter(sound, [&] { gun.TryChangeAmmo(-1); })) << sound;
  other.TryChangeAmmo(3 - other.CurrentClipAmmo());
  weapons->TrySelectMainWeapon(1);
  ASSERT_TRUE(battle.scene.RunUntil([&] { return weapons->CurrentWeapon().Get() == &other; }, 5));
  EXPECT_TRUE(isHeardAfter("low_ammo", [&] { other.TryChangeAmmo(-1); })) << "also by the first shot after a change";
  other.ResetAmmo();
  EXPECT_FALSE(isHeardAfter("low_ammo", [&] { other.TryChangeAmmo(-1); })) << "of a small clip many are left";
}

TEST(BattleSounds, TellWhatOthersDoWithTheGunInTheirHands) {
  TestBattle battle{R"("PlayerWeaponController": {}, "TPSSoundCotroller": {},
      "PlayerControllersManager": {"controllers": [".:TestPlayer", ".:PlayerWeaponController"]},
      "SoundTriggerController": {"_soundType": "Step", "_triggerSounds": {"": "Step"},
        "_audioGroupsCollection": [{"_type": "Body", "_busName": "SFX", "_audioGroups": [["Step", "Step"]]}]})"};
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  battle.scene.Frames(2);
  AudioHelper::changeMusicVolume(0);
  for (const Ref<SoundController>& each : Scenes::FindAll<SoundController>(Which::All))
    each->OnCreate();  // again, now that there is an Audio/Board
  const auto body = battle.opponent->Object().FindInChildren<PlayerAnimationEventsController>();
  const auto heardAfter = [&](const auto& happens) {
    std::string heard;
    for (const std::string name : {"Step", "Rifle", "Sniper"}) {
      for (const Ref<SoundGroup>& group : Scenes::FindAll<SoundGroup>())
        for (Variation& sound : group->variations) sound.volume = group->Object().name == name ? 1 : 0;
      battle.scene.Run(3);  // until the last shot has faded
      const Recording recording;
      happens();
      battle.scene.Run(1);
      if (std::ranges::max(recording.Samples()) > 0.001f) heard += name + " ";
    }
    return heard;
  };
  const Ref<IPlayerWeaponController> weapons = battle.opponent->PlayerWeaponController();
  for (const auto& [slot, gun] : {std::pair(0, "Rifle "), {1, "Sniper "}}) {
    weapons->RemoteWeaponChanged.Raise(*weapons->MainWeapons()[slot]);
    EXPECT_EQ(heardAfter([&] { body->MakeSound("Weapon/Fire"); }), gun);
  }
  EXPECT_EQ(heardAfter([&] { body->FootDustPlay(0); }), "Step ");
  battle.opponent->isDead = true;
  EXPECT_EQ(heardAfter([&] { body->MakeSound("Weapon/Reload"); }), "") << "the dead don't load any further";
}

}  // namespace
}  // namespace game
