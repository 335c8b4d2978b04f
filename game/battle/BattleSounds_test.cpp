#include <gtest/gtest.h>

#include "engine/audio/Recording.h"
#include "engine/audio/Sounds.h"
#include "game/audio/AudioHelper.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/BattleFinishedData.h"
#include "game/player/records/PlayerData.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

TEST(BattleSounds, TellHowItWentForOneself) {
  TestBattle battle;
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  battle.scene.Frames(2);
  AudioHelper::changeMusicVolume(0);
  SceneObject& sounds = SceneObject::Create("Sounds");
  for (const char* part : {"TimerController", "BattleSounds"}) sounds.Add(part);
  battle.scene.Frames(2);
  // Whether that sound is among what one hears.
  const auto isHeard = [&](std::string_view name, const auto& event) {
    for (const Ref<SoundGroup>& group : Scenes::FindAll<SoundGroup>())
      for (Variation& sound : group->variations) sound.volume = sound.name == name ? 1 : 0;
    const Recording recording;
    Broadcaster::Raise(event);
    battle.scene.Run(4);
    return std::ranges::max(recording.Samples()) > 0.001f;
  };
  for (const bool isMine : {true, false}) EXPECT_EQ(isHeard("kill", KillLocalEnemy{isMine, {}}), isMine);
  BattleFinishedData result;
  for (const bool isWon : {true, false}) {
    result.Result = isWon ? BattleFinishedData::MatchResult::Win : BattleFinishedData::MatchResult::Fail;
    EXPECT_EQ(isHeard("win", BattleFinished{Ref<BattleFinishedData>(result)}), isWon);
    EXPECT_EQ(isHeard("lose", BattleFinished{Ref<BattleFinishedData>(result)}), !isWon);
  }
  for (const float left : {60.0f, 9.0f}) {
    battle.mode.timeToEnd = left;
    EXPECT_EQ(isHeard("countdown", BattleStarted{battle.mode.mode}), left < 10);
  }
}

}  // namespace
}  // namespace game
