// Every ability of the catalogue, in the real game.
#include <algorithm>

#include "engine/audio/Recording.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/audio/AudioHelper.h"
#include "game/data/ModeData.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/weapons/PlayerWeaponFactory.h"
#include "tests/Hands.h"
#include "tests/TestGame.h"

namespace game {
namespace {

struct EachAbility : testing::Test {
  EachAbility() {
    game.StartWithServers({.account = "veteran", .countdown = 0});
    EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60));
  }
  const std::vector<Ref<ActiveAbility>>& All() const {
    return TheGame::ioc().getClass<IAbilitiesData>()->AllActiveAbilities();
  }
  static bool IsHeard(const Recording& recording) {
    return std::ranges::max(recording.Samples()) > 0.1f;  // steps and wind are quieter
  }
  TestGame game;
};

TEST_F(EachAbility, CanBeUsedAgain) {
  Matches().TryStartCustom(FindScene(GameModeType::Test), "Test", /*enableBot=*/false);
  Hands hands(game.scene);
  ASSERT_TRUE(hands.AwaitBattle());
  IGamePlayerController& me = *Hands::Me();
  game.scene.Run(2);  // until the battle's screen is there: in this mode the battle begins before it opens
  AudioHelper::changeMusicVolume(0);
  for (const Ref<ActiveAbility>& ability : All()) {
    Hands::Equip(ability->presetId);
    game.scene.Run(1);  // until the hands are free again
    std::string story;
    const Ref<IActiveAbilityController> held = me.PlayerAbilityController()->ActiveAbility();
    held->AbilityStarted += [&] { story += "started "; };
    held->AbilityFinished += [&] { story += "finished "; };
    const Recording own;
    hands.Hold(KeyCode{'e'});
    game.scene.Run(0.3);
    EXPECT_TRUE(IsHeard(own)) << ability->presetId;
    game.scene.Run(1.2);
    hands.LetGo();
    game.scene.RunUntil([&] { return story.ends_with("finished "); }, 20);
    EXPECT_EQ(story, "started finished ") << ability->presetId << ": EndApplyHandler ends each use, in a later frame";
    const Ref<SceneObject> theirs =
        PlayerWeaponFactory::CreateActiveAbility(ability->presetId, {.parent = me.Object()});
    const Recording others;
    theirs->Find<ActiveAbilityController>()->OnStartedRemotely();
    game.scene.Run(0.5);
    EXPECT_TRUE(IsHeard(others)) << ability->presetId << " of somebody else";
  }
  EXPECT_EQ(game.scene.Errors(), "");
}

// Numbers come from the "preset" of the ability's row, or from the server by UpdateModel. Only these may be 0.
TEST_F(EachAbility, HasItsNumbers) {
  const std::set<std::string> known{"AidKitAbility.maxCount", "AidKitAbility.timeDelay",
                                    "InvisibilityAbility.speedBonus"};
  for (const Ref<ActiveAbility>& ability : All()) {
    const std::string text = WriteJson(dynamic_cast<void*>(&*ability), *FindType(*ability), {.enumNames = true});
    const auto values = backend::Json::parse(text);
    for (const auto& [name, value] : values.items()) {
      const std::string number = ability->presetId + "." + name;
      EXPECT_TRUE(value != 0 || known.contains(number)) << number << " is 0: catalogue/abilities.json doesn't say it";
    }
  }
}

}  // namespace
}  // namespace game
