// A whole match by keys, mouse and buttons alone.
#include <gtest/gtest.h>

#include "engine/audio/Sounds.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/EndBattleScene.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/ModeData.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/others/BarDamageController.h"
#include "game/screens/LevelUpScreen.h"
#include "game/screens/RewardScreen.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/Ears.h"
#include "tests/Hands.h"
#include "tests/OtherContent.h"
#include "tests/TestGame.h"

namespace game {
namespace {

constexpr KeyCode Reload{'r'}, OtherGun{'q'}, Ability{'e'};

// Content for battles against bots who hit little, so that a fair player wins.
std::filesystem::path EasyBattles(const std::filesystem::path& folder) {
  OtherModes(folder, [](backend::Json& mode) { mode["cfg"]["parameters"]["match_duration"] = 150; });
  const auto file = folder / "meta/bots.json";
  backend::Json bots = backend::Json::parse(*ReadFile(file));
  for (backend::Json& kind : bots["kinds"]) kind["data"]["chance_probability_hit"] = 15;
  WriteFile(file, bots.dump());
  return folder;
}

struct HandsTest : testing::Test {
  HandsTest() {
    game.StartWithServers({.content = EasyBattles(folder.Path()), .countdown = 0});
    EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60));
  }
  template <class Kind = Button> bool TapUntil(std::string_view name, const std::function<bool()>& holds) {
    return game.scene.RunUntil(
        [&] {
          if (!holds()) hands.Tap<Kind>(name);
          return holds();
        },
        30);
  }
  static std::string Read(std::string_view name) { return Scenes::FindNamed(name)->Find<Text>()->text; }
  int Kills() const { return hands.Me()->PointsController()->StatInfo().kills; }
  Ref<IWeaponController> Gun() const { return hands.Me()->PlayerWeaponController()->CurrentWeapon(); }

  TemporaryFolder folder;
  TestGame game;
  Hands hands{game.scene};
};

TEST_F(HandsTest, PlayAMatchFromTheFirstStepToTheReward) {
  Ears ears;
  std::string music;  // the music that began last
  const auto listen = [&] {
    for (const Voice* voice : ears.Hear())
      if (voice->isMusic) music = voice->clip->name;
  };
  const Tracked listener;
  Engine::Current().At(Phase::Send) += {&listener, listen};
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/true);
  ASSERT_TRUE(hands.AwaitBattle());
  game.scene.Run(3);
  EXPECT_EQ(music, "Battle");

  const Vec3 start = hands.Me()->Object().Position();
  hands.Hold(KeyCode{'w'});
  game.scene.Run(1);
  hands.LetGo();
  EXPECT_GT(glm::distance(start, hands.Me()->Object().Position()), 2) << "walks";

  const int full = Gun()->CurrentClipAmmo();
  hands.Fire(true);
  game.scene.Run(0.5);
  hands.LetGo();
  EXPECT_LT(Gun()->CurrentClipAmmo(), full) << "shoots";
  hands.Press(Reload);
  EXPECT_TRUE(game.scene.RunUntil([&] { return Gun()->CurrentClipAmmo() == full; }, 5)) << "reloads";

  const WeaponSlotType first = Gun()->SlotType();
  hands.Press(OtherGun);
  EXPECT_TRUE(game.scene.RunUntil([&] { return Gun()->SlotType() != first; }, 3)) << "changes the weapon";
  hands.Press(OtherGun);
  game.scene.Run(1);

  int thrown = 0, deaths = 0, lives = 0;
  hands.Me()->PlayerWasKilled += [&](const auto&) { ++deaths; };
  hands.Me()->LocalPlayerRespawned += [&](const auto&) { ++lives; };
  while (hands.IsInBattle() && deaths == 0) hands.Hunt(/*fires=*/false);
  EXPECT_EQ(deaths, 1) << "dies";
  ASSERT_TRUE(game.scene.RunUntil([] { return bool(Scenes::FindNamed("killerScoreText")); }, 5));
  EXPECT_EQ(Read("killerScoreText") + ":" + Read("localScoreText"), "1:0") << "against this killer";
  EXPECT_TRUE(TapUntil<RespawnButton>("respawnButton", [&] { return lives > 0; })) << "comes back";

  const Ref<IActiveAbilityController> ability = hands.Me()->PlayerAbilityController()->ActiveAbility();
  ability->AbilityFinished += [&] { ++thrown; };
  hands.Press(Ability);  // only after the death above: whoever dies by their own grenade has no killer
  EXPECT_TRUE(game.scene.RunUntil([&] { return thrown > 0; }, 5)) << "throws";

  const int killed = Kills();
  hands.Battle();
  ASSERT_TRUE(game.scene.RunUntil([] { return bool(EndBattleScene::LastBattleFinishedData()); }, 5));
  const Ref<BattleFinishedData> end = EndBattleScene::LastBattleFinishedData();
  EXPECT_EQ(end->Result, BattleFinishedData::MatchResult::Win);
  EXPECT_EQ(Scenes::FindNamed("iconImage")->Find<Image>()->sprite->name, "resultWin");
  EXPECT_EQ(Read("placeText"), end->PlaceInWords());
  EXPECT_EQ(end->LocalPlayerData()->Scores.at(ScoreType::Deaths), deaths);
  EXPECT_EQ(end->LocalPlayerData()->Scores.at(ScoreType::Kills), Kills());
  EXPECT_GT(Kills(), killed);
  const auto pointsOf = [](const BattleFinishedPlayer& player) { return player.Scores.at(ScoreType::Points); };
  EXPECT_TRUE(std::ranges::is_sorted(end->AllPlayers, std::greater(), pointsOf)) << "the best first";

  const auto isCrown = [](const Ref<Image>& image) { return image->Object().name == "m_CrownImage"; };
  ASSERT_TRUE(game.scene.RunUntil([&] { return std::ranges::any_of(Scenes::FindAll<Image>(), isCrown); }, 30));
  game.scene.Run(1);
  std::string crowned;
  for (const Ref<Image>& image : Scenes::FindAll<Image>())
    if (isCrown(image) && image->IsEnabled()) crowned += image->Object().Parent()->name;
  EXPECT_EQ(crowned, end->AllPlayers.front().Name);

  const auto gui = TheGame::ioc().getClass<IGuiManager>();
  ASSERT_TRUE(TapUntil("_rewardButton", [&] { return bool(gui->TryGet<RewardScreen>()); }));
  ASSERT_TRUE(TapUntil("take", [&] { return !gui->TryGet<RewardScreen>(); })) << "takes the reward";
  ASSERT_TRUE(game.scene.RunUntil([&] { return bool(gui->TryGet<LevelUpScreen>()); }, 5)) << "rises a level";
  EXPECT_TRUE(TapUntil("continue", [&] { return game.IsIn(RoomType::Lobby); })) << "stands in the lobby";
  EXPECT_EQ(game.scene.Errors(), "");
}

// The signs of a hit that are there by the end of this frame.
std::string Told() {
  std::string told;
  const auto isDrawn = [](const Ref<Image>& image) { return image->IsActiveAndEnabled() && image->color.a > 0.5f; };
  if (std::ranges::any_of(Scenes::FindNamed("hits")->FindAllInChildren<Image>(), isDrawn)) told += "mark ";
  if (Scenes::FindNamed("ticks")->Find<CanvasGroup>()->Alpha() > 0.5f) told += "ticks ";
  if (Scenes::Find<BarDamageController>()) told += "number ";
  if (Audio::Loudness() > 0) told += "sound ";
  return told;
}

TEST_F(HandsTest, SeeAndHearAHitInTheFrameInWhichTheyFire) {
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/true);
  ASSERT_TRUE(hands.AwaitBattle());
  game.scene.Run(4);
  const int full = Gun()->CurrentClipAmmo();
  hands.Fire(true);
  game.scene.Frames();
  EXPECT_EQ(Gun()->CurrentClipAmmo(), full - 1);
  hands.Fire(false);

  // From now on only the sounds of a hit are heard.
  Sounds::Board()->musicVolume = 0;
  for (const Ref<AudioSource>& source : Scenes::FindAll<AudioSource>()) source->volume = 0;
  for (const Ref<SoundGroup>& group : Scenes::FindAll<SoundGroup>())
    for (Variation& sound : group->variations) sound.volume = sound.name == "hit" || sound.name == "headshot" ? 1 : 0;
  game.scene.Run(5);
  int hits = 0;
  Broadcaster::On<LocalDamageMessageSended>() += [&]() { ++hits; };
  while (hits == 0 && Hands::IsInBattle()) {
    ASSERT_EQ(Told(), "");
    hands.Play();
  }
  EXPECT_EQ(Told(), "mark ticks number sound ");
}

TEST_F(HandsTest, FireFromTheMuzzleOfAGunThatIsHardlyDrawn) {
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/false);
  ASSERT_TRUE(hands.AwaitBattle());
  game.scene.Run(4);
  std::optional<Vec3> start;  // where the bullet's tracer begins
  Broadcaster::On<Shooted>() += [&]() { start = Gun()->TracerPoint(); };
  hands.Press(OtherGun);
  game.scene.Run(1);
  hands.Press(OtherGun);
  hands.Fire(true);
  ASSERT_TRUE(game.scene.RunUntil([&] { return start.has_value(); }, 3));
  EXPECT_LT(glm::distance(*start, Gun()->TracerPoint()), 0.05f);
}

}  // namespace
}  // namespace game
