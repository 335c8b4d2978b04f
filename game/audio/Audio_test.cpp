// The game's sounds with the real content, as loud as they come out of the speakers.
#include <gtest/gtest.h>

#include "engine/assets/Json.h"
#include "engine/audio/Sounds.h"
#include "engine/audio/TestWav.h"
#include "engine/audio/Voices.h"
#include "engine/core/Files.h"
#include "engine/testing/TestScene.h"
#include "game/audio/AudioGroupLoader.h"
#include "game/audio/AudioHelper.h"
#include "game/audio/AudioRoomZone.h"
#include "game/audio/SoundTrigger.h"
#include "game/foundation/TheGame.h"
#include "tests/TestResources.h"

namespace game {
namespace {

constexpr IServiceInitializer AudioServices[] = {[](IIoC& ioc) { ioc.Register<IResourceManager, TestResources>(); }};

struct GameAudio : testing::Test {
  GameAudio() {
    TestScene::Put("Sounds/Tone.wav", MakeTone(10));
    AddGroup("Audio/AudioGroups/Test/Hum");
    AddGroup("Audio/AudioGroups/Test/Buzz");
    TheGame::SetServices(AudioServices);
    board = SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
    scene.Add<AudioListener>("Ears");
    Audio::Heard();
    scene.Frames(2);
    scene.Log();
  }

  static std::string Group(const std::string& name) {
    return R"({"name": ")" + name + R"(", "components": {"SoundGroup": {"variations": [{"clip": "Sounds/Tone"}]}}})";
  }
  static void AddGroup(const std::string& path) {
    TestScene::Put(path + ".prefab", Group(path.substr(path.rfind('/') + 1)));
  }
  SceneObject& Make(const std::string& components, const std::string& name = "Thing") {
    const std::string path = "Test" + std::to_string(++m_made);
    TestScene::Put(path + ".prefab", R"({"name": ")" + name + R"(", "components": {)" + components + "}}");
    return SceneObject::Copy(*Resources::Load<SceneObject>(path));
  }
  // How loud it is two frames from now: by then a change of volume is complete.
  float Loudness() {
    scene.Frames(2);
    return Audio::Loudness();
  }
  void StopMusic() { AudioHelper::changeMusicVolume(0); }

  TestScene scene{"[]", "build/content"};
  Ref<SceneObject> board;

 private:
  int m_made = 0;
};

TEST_F(GameAudio, MusicPlaysAndButtonsClick) {
  scene.Run(1);
  EXPECT_GT(Audio::Loudness(), 0.01f);
  AudioHelper::changeMusicVolume(0);
  EXPECT_EQ(Loudness(), 0);
  AudioHelper::changeSFXVolume(0);
  AudioHelper::playSound(AudioHelper::DefaultGUISoundPath, AudioHelper::ClickSound);
  EXPECT_EQ(Loudness(), 0);
  AudioHelper::changeSFXVolume(1);
  AudioHelper::playGUISounds(AudioHelper::ClickSound);
  EXPECT_GT(Loudness(), 0.01f);
  scene.Run(1);
  AudioHelper::playGUISounds(AudioHelper::OpenWindowSound);
  EXPECT_GT(Loudness(), 0.01f);
  scene.Run(1);
  AudioHelper::changeMusicVolume(0.3f);
  scene.Run(1);
  EXPECT_GT(Audio::Loudness(), 0);
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(GameAudio, ScenesBringTheirMusic) {
  const auto loader = [](std::string_view event) {
    return R"("AudioGroupLoader": {"groupName": ")" + std::string(event) + "\"}";
  };
  Sounds::Board()->playlists["Battle"] = {"Sounds/Tone"};
  SceneObject& battle = Make(loader(AudioHelper::BattleMusicEventName));
  scene.Run(1);
  const float loud = Audio::Loudness();
  EXPECT_GT(loud, 0.1f);
  for (const float volume : {0.5f, 1.0f}) {
    StopMusic();
    EXPECT_EQ(Loudness(), 0);
    AudioHelper::changeMusicVolume(volume);
    scene.Run(1);
    EXPECT_NEAR(Audio::Loudness(), volume * loud, 0.05f * loud) << "the battle's comes back";
  }
  battle.Destroy();
  StopMusic();
  SceneObject& next = Make(loader(AudioHelper::BattleMusicEventName));
  scene.Run(1);
  AudioHelper::changeMusicVolume(1);
  scene.Run(1);
  EXPECT_NEAR(Audio::Loudness(), loud, 0.05f * loud) << "came while it was off";
  next.Destroy();
  Make(loader(AudioHelper::DefaultMusicEventName));
  EXPECT_GT(Loudness(), loud / 2) << "it fades out";
  scene.Run(2);
  EXPECT_GT(Audio::Loudness(), 0.01f);
  EXPECT_LT(Audio::Loudness(), loud);
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(GameAudio, BusesGoFromFortyDecibelsBelowToFull) {
  const auto mixer = Resources::Load<Mixer>("Audio/Mixer");
  constexpr std::pair<float, float> cases[] = {{0, -40}, {0.5f, -20}, {1, 0}, {2, 0}, {-1, -40}};
  for (const auto& [volume, decibels] : cases) {
    AudioHelper::ChangeBusVolume("SFX", volume);
    EXPECT_EQ(mixer->parameters["SFX"], decibels) << volume;
  }
}

TEST_F(GameAudio, GroupsAreLoadedOnce) {
  EXPECT_TRUE(AudioHelper::loadAudioGroup("Hum", {.typeFolder = "Test", .bus = "SFX"}));
  EXPECT_FALSE(AudioHelper::loadAudioGroup("Hum", {.typeFolder = "Test", .bus = "Interaction"}));
  EXPECT_EQ(Sounds::Group("Hum")->bus, "SFX");
  AudioHelper::unloadAudioGroup("Hum");
  EXPECT_FALSE(Sounds::Group("Hum"));

  TestScene::Put("Audio/AudioGroups/Test/Pair.prefab",
                 R"({"name": "Pair", "children": [)" + Group("Left") + "," + Group("Right") + "]}");
  EXPECT_FALSE(AudioHelper::loadAudioGroup("Pair", {.typeFolder = "Test"}));
  EXPECT_TRUE(Sounds::Group("Left") && Sounds::Group("Right"));
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(GameAudio, NamesLoseOnlyTheirLastNumber) {
  constexpr std::pair<std::string_view, std::string_view> cases[] = {
      {"", ""}, {"shot", "shot"}, {"shot_12", "shot"}, {"shot_1_2", "shot_1"}, {"shot_", "shot_"}, {"a_1b", "a_1b"}};
  for (const auto& [name, without] : cases) EXPECT_EQ(AudioHelper::getVariationNameWithoutIndex(name), without);
}

TEST_F(GameAudio, LoadersFollowTheSwitches) {
  AddGroup("Audio/AudioGroups/Wind");
  TestScene::Put("Audio/AudioEvents/Wind.prefab", R"({"components": {"SoundEvents": {"onStart": [{"group": "?"}]}}})");
  StopMusic();
  SceneObject& wind = Make(R"("AudioGroupLoader": {"loadGroup": true, "groupName": "Wind"})", "Wind");
  EXPECT_GT(Loudness(), 0.1f);
  AudioHelper::SetSfxEnabled(false);
  EXPECT_EQ(Loudness(), 0);
  EXPECT_FALSE(Sounds::Group("Wind") || Sounds::Group("GUISounds"));
  AudioHelper::SetSfxEnabled(true);
  EXPECT_GT(Loudness(), 0.1f);
  EXPECT_TRUE(Sounds::Group("GUISounds"));
  EXPECT_EQ(AudioGroupLoader::findGroupName("Wind", 0), "Wind_1");
  wind.Destroy();
  EXPECT_EQ(Loudness(), 0);
  EXPECT_FALSE(Sounds::Group("Wind"));
}

TEST_F(GameAudio, ObjectsStopOnlyTheirOwnSounds) {
  StopMusic();
  const std::string sounds = R"("SoundController": {"_audioGroupsCollection": [
      {"_type": "Test", "_busName": "SFX", "_audioGroups": [{"_name": "Work", "_audioGroupName": "Hum"}]},
      {"_type": "Test", "_audioGroups": [{"_name": "End", "_audioGroupName": "Buzz", "_canStop": true}]}]})";
  SceneObject &one = Make(sounds), &other = Make(sounds);
  EXPECT_EQ(Sounds::Group("Hum")->bus, "SFX") << "which has a slider in the settings";
  Sounds::Group("Buzz")->variations.front().volume = 0.5f;
  one.Find<SoundController>()->MakeSound("Jump");
  EXPECT_EQ(Loudness(), 0);
  one.Find<SoundController>()->MakeSound("Work");
  const float hum = Loudness();
  EXPECT_GT(hum, 0.1f);
  one.Find<SoundController>()->MakeSound("End");
  EXPECT_GT(Loudness(), hum * 1.1f);
  other.Find<SoundController>()->StopAllSounds();
  EXPECT_GT(Loudness(), hum * 1.1f);
  one.Find<SoundController>()->StopAllSounds();
  EXPECT_NEAR(Loudness(), hum, hum * 0.1f);
  other.Destroy();
  EXPECT_GT(Loudness(), 0.1f);
  one.Destroy();
  EXPECT_EQ(Loudness(), 0);
}

TEST_F(GameAudio, SoundsGoWithWhoMakesThemOrStay) {
  StopMusic();
  SceneObject& runner = Make(R"("SoundController": {"_audioGroupsCollection": [{"_type": "Test", "_audioGroups": [
      {"_name": "Breath", "_audioGroupName": "Hum"}, {"_name": "Step", "_audioGroupName": "Buzz", "_follow": false}]}]})");
  for (const auto& [sound, goes] : {std::pair("Breath", true), {"Step", false}}) {
    runner.SetPosition({0, 0, 0});
    runner.Find<SoundController>()->MakeSound(sound);
    const float near = Loudness();
    runner.SetPosition({0, 0, 100});
    EXPECT_EQ(Loudness() < near / 2, goes) << sound;
    runner.Find<SoundController>()->StopAllSoundsWithIgnore();
  }
  runner.Find<SoundController>()->LeaveSound("Breath", *Scenes::FindNamed("Ears"));
  EXPECT_GT(Loudness(), 0.1f) << "or are left elsewhere";
}

TEST_F(GameAudio, StepsDependOnTheGround) {
  StopMusic();
  SceneObject& feet = Make(R"("SoundTrigger": {}, "SoundTriggerController": {
      "_soundType": "Step", "_triger": ".", "_triggerSounds": {"Water": "Splash"},
      "_audioGroupsCollection": [{"_type": "Test", "_audioGroups": [{"_name": "Splash", "_audioGroupName": "Hum"}]}]})");
  scene.Frames();
  const auto stepsOn = [&](const std::string& tag) {
    feet.Find<SoundTrigger>()->OnTriggerEntered.Raise(tag);
    feet.Find<SoundController>()->MakeSound("Step");
    return Loudness() > 0;
  };
  EXPECT_FALSE(stepsOn("Grass"));
  EXPECT_TRUE(stepsOn("Water"));
}

TEST_F(GameAudio, ZonesAddUp) {
  TestScene::Put("Audio/Caves.asset",
                 R"({"Mixer": {"parameters": {"SFX": 0}, "snapshots": {"Snapshot": {}, "Cave": {"SFX": -20}}}})");
  const auto mixer = Resources::Load<Mixer>("Audio/Caves");
  const auto zone = [&](float weight) -> SceneObject& {
    return Make(R"("AudioRoomZone": {"_audioMixer": "Audio/Caves", "_snapshot": "Cave", "_minDistance": 10,
        "_maxDistance": 20, "_maxWeight": )" +
                std::to_string(weight) + "}");
  };
  SceneObject& half = zone(0.5f);
  scene.Run(0.5);
  EXPECT_NEAR(mixer->Heard("SFX"), 0, 0.1);
  half.SetPosition({0, 0, 30});
  scene.Run(0.5);
  EXPECT_NEAR(mixer->Heard("SFX"), -10, 0.1);
  SceneObject& second = zone(0.75f);
  second.SetPosition({0, 0, 15});
  scene.Run(0.5);
  EXPECT_NEAR(mixer->Heard("SFX"), -20, 0.1);
  half.Destroy();
  scene.Run(0.5);
  EXPECT_NEAR(mixer->Heard("SFX"), -10, 0.1);
  Scenes::FindNamed("Ears")->Destroy();
  AudioListener& next = scene.Add<AudioListener>("Next");
  next.Object().SetPosition(second.Position());
  scene.Run(0.5);
  EXPECT_NEAR(mixer->Heard("SFX"), 0, 0.1) << "for whoever listens now";
  next.Object().SetPosition(Vec3(0));
  scene.Run(0.5);
  second.Destroy();
  scene.Run(0.5);
  EXPECT_NEAR(mixer->Heard("SFX"), 0, 0.1) << "nobody stays in a cave that has gone";

  scene.Log();
  Make(R"("AudioRoomZone": {"_audioMixer": "Audio/Caves", "_snapshot": "Hall"})", "Hall");
  scene.Frames();
  EXPECT_EQ(scene.Log(), "Warning: AudioMixer or Snapshot are null. The zone will be destroyed.\n");
  EXPECT_FALSE(Scenes::FindNamed("Hall"));
}

TEST_F(GameAudio, AMapIsHeardWhereOneIs) {
  StopMusic();
  for (const Json& part : Json::parse(*ReadFile("build/content/resources/Scenes/BattleScene_Viaduct.scene"))) {
    const std::string name = part.at("name");
    if (name != "River" && name != "Tunnel") continue;
    TestScene::Put(name + ".prefab", part.dump());
    SceneObject::Copy(*Resources::Load<SceneObject>(name));
  }
  const auto hear = [&](Vec3 place) {
    Scenes::FindNamed("Ears")->SetPosition(place);
    scene.Run(0.5);
    return std::pair(Audio::Loudness(), Voices::Current().echo);
  };
  const auto street = hear({-40, 1, 15}), bank = hear({0, 1, -12}), tunnel = hear({0, -1.5f, 2});
  EXPECT_GT(bank.first, 2 * street.first) << "the river";
  EXPECT_LT(street.second, 0.01f);
  EXPECT_GT(tunnel.second, 0.1f) << "its walls";
}

TEST_F(GameAudio, SourcesBeginLater) {
  StopMusic();
  Make(R"("AudioSource": {"clip": "Sounds/Tone"}, "AudioDelay": {"_delay": 0.5})");
  scene.Run(0.4);
  EXPECT_EQ(Audio::Loudness(), 0);
  scene.Run(0.2);
  EXPECT_GT(Audio::Loudness(), 0.1f);
}

}  // namespace
}  // namespace game
