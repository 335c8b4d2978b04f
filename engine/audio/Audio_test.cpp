#include "engine/audio/Audio.h"

#include <gtest/gtest.h>

#include "engine/audio/Mixer.h"
#include "engine/audio/PlaylistPlayer.h"
#include "engine/audio/SoundEvents.h"
#include "engine/audio/Sounds.h"
#include "engine/audio/TestWav.h"
#include "engine/audio/Voices.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    TestScene::Put("Sounds/Short.wav", MakeTone(0.1));
    TestScene::Put("Sounds/Long.wav", MakeTone(5));
    TestScene::Put("Audio/Mixer.asset", R"({"Mixer": {"parameters": {"SFX": 0, "Music": -6},
        "snapshots": {"Snapshot": {}, "Cave": {"SFX": -20}}}})");
    mixer = Resources::Load<Mixer>("Audio/Mixer");
    scene.Add<AudioListener>();
    Audio::Heard();
  }

  Ref<AudioClip> Clip(const char* name) { return Resources::Load<AudioClip>("Sounds/" + std::string(name)); }

  SoundBoard& AddBoard() {
    SoundBoard& board = scene.Add<SoundBoard>("Board");
    board.buses = {{"SFX", mixer}};
    AddGroup("Steps", board.Object()).bus = "SFX";
    scene.Frames();
    return board;
  }

  SoundGroup& AddGroup(const char* name, Ref<SceneObject> parent) {
    SoundGroup& group = SceneObject::Create(name, parent).Add<SoundGroup>();
    group.variations = {{.name = "a", .clip = Clip("Long")}, {.name = "b", .clip = Clip("Short")}};
    return group;
  }

  // Hears the second frame, since in the first one a change of loudness is still under way.
  float Loudness() {
    scene.Frames(2);
    return Audio::Loudness();
  }

  TestScene scene;
  Ref<Mixer> mixer;
};

TEST_F(AudioTest, SourceIsHeardByDistanceAndEnds) {
  AudioSource& source = scene.Add<AudioSource>();
  source.clip = Clip("Long");
  source.loop = true;
  source.Play();
  const float near = Loudness();
  EXPECT_GT(near, 0.1f);
  source.Object().SetPosition({0, 0, 21});  // half way from near to far
  EXPECT_NEAR(Loudness() / near, 0.25f, 0.05f);
  source.Object().SetPosition({0, 0, 50});
  EXPECT_NEAR(Loudness(), 0, 1e-4f);
  source.Object().SetPosition(Vec3(0));
  EXPECT_GT(Loudness(), 0.1f);
  source.volume = 0.5f;
  EXPECT_NEAR(Loudness() / near, 0.5f, 0.05f);
  source.Object().SetActive(false);
  EXPECT_NEAR(Loudness(), 0, 1e-4f) << "who is gone is silent";
  source.Object().SetActive(true);
  EXPECT_GT(Loudness(), 0.05f) << "until he is back";
  source.inWorld = false;
  source.loop = false;
  source.clip = Clip("Short");
  source.Play();
  scene.Run(0.05);
  EXPECT_TRUE(source.IsPlaying());
  scene.Run(0.1);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  source.pitch = 0.5f;
  scene.Run(0.15);
  EXPECT_TRUE(source.IsPlaying()) << "what is low lasts longer";
}

TEST_F(AudioTest, WhatHumsOnAMapGoesOnEverywhere) {
  AudioSource& hum = scene.Add<AudioSource>();
  hum.clip = Clip("Short");
  hum.loop = true;
  hum.inWorld = false;
  hum.Object().SetPosition({0, 0, 100});
  hum.Play();
  scene.Run(0.5);
  EXPECT_GT(Loudness(), 0.05f);
  TestScene::Put("Sounds/Coarse.wav", MakeWav(std::vector<std::int16_t>(4800), {.rate = 24000}));
  hum.clip = Clip("Coarse");
  hum.loop = false;
  hum.Play();
  scene.Run(0.15);
  EXPECT_TRUE(hum.IsPlaying()) << "as low as it was recorded";
}

TEST_F(AudioTest, BehindAndAfarIsDull) {
  TestScene::Put("Sounds/High.wav", MakeTone(5, 9000));
  AudioSource& source = scene.Add<AudioSource>();
  const auto loudnessAt = [&](const char* clip, Vec3 place) {
    source.clip = Clip(clip);
    source.Object().SetPosition(place);
    source.Play();
    return Loudness();
  };
  const auto highsAt = [&](Vec3 place) { return loudnessAt("High", place) / loudnessAt("Long", place); };
  const float ahead = highsAt({0, 0, 2}), behind = highsAt({0, 0, -2}), afar = highsAt({0, 0, 30});
  EXPECT_LT(behind, ahead * 0.5f);
  EXPECT_LT(afar, ahead * 0.5f);
}

TEST_F(AudioTest, WhatIsBesideOneIsHeardThere) {
  AudioListener::Current()->Object().SetPosition({4, 0, 0});
  AudioSource& source = scene.Add<AudioSource>();
  source.clip = Clip("Long");
  const auto rightAt = [&](float x, float z) {  // how much more the right ear hears than the left
    source.Object().SetPosition({x, 0, z});
    source.Play();
    scene.Frames(2);
    float sum = 0;
    const std::span<const float> heard = Audio::Heard();  // left and right in turn
    for (std::size_t i = 0; i + 1 < heard.size(); i += 2) sum += std::abs(heard[i + 1]) - std::abs(heard[i]);
    return sum;
  };
  EXPECT_GT(rightAt(6, 0), 0);
  EXPECT_LT(rightAt(2, 0), 0);
  SceneObject& other = scene.Add<AudioListener>("Other").Object();
  other.SetPosition({8, 0, 0});
  EXPECT_LT(rightAt(6, 0), 0) << "with the ears of whom one watches";
  other.SetActive(false);
  EXPECT_GT(rightAt(6, 0), 0) << "and with one's own again";
  AudioListener::Current()->Object().SetRotation(FromEuler({0, 90, 0}));
  EXPECT_GT(rightAt(4, -2), 0) << "also when one has turned";
  EXPECT_LT(rightAt(4, 2), 0);
}

TEST_F(AudioTest, BusIsAsLoudAsItsMixerSays) {
  AddBoard();
  Sounds::Play("Steps", "a");
  const float full = Loudness();
  mixer->Set("SFX", -20);
  EXPECT_NEAR(Loudness() / full, 0.1f, 0.01f);
  mixer->Set("SFX", 0);
  Sounds::Board()->volume = 0.5f;
  EXPECT_NEAR(Loudness() / full, 0.5f, 0.05f);
  Sounds::Board()->volume = 1;
  mixer->Blend({{"Snapshot", 0}, {"Cave", 1.3f}, {"Unknown", 5}}, 0.1f);
  scene.Run(0.05);
  EXPECT_NEAR(mixer->Heard("SFX"), -10, 0.5f);
  scene.Run(0.1);
  EXPECT_NEAR(Loudness() / full, 0.1f, 0.01f);
  mixer->Blend({{"Unknown", 1}}, 0);
  EXPECT_FLOAT_EQ(mixer->Heard("SFX"), -20);
  mixer->Blend({{"Snapshot", 1}}, 0.1f);
  mixer->Set("SFX", -6);  // by a player who wants it quieter
  scene.Run(0.05);
  const float halfWay = mixer->Heard("SFX");
  mixer->Blend({{"Cave", 1}}, 0.1f);
  EXPECT_FLOAT_EQ(mixer->Heard("SFX"), halfWay) << "nothing jumps when one turns back at the cave's mouth";
  mixer->Set("SFX", 0);
  scene.Run(0.1);

  Sounds::Stop("Steps");
  AudioSource& source = scene.Add<AudioSource>();
  source.clip = Clip("Long");
  source.inWorld = false;
  source.Play();
  const float alone = Loudness();
  source.bus = "SFX";
  EXPECT_NEAR(Loudness() / alone, 0.1f, 0.01f);
}

TEST_F(AudioTest, WallsGiveBackWhatHasAPlace) {
  AddBoard().buses.push_back({"Echo", mixer});
  SceneObject& feet = SceneObject::Create("Feet");
  const auto rest = [&](Ref<SceneObject> at) {
    scene.Run(2);
    Sounds::Play("Steps", "b", at);
    scene.Run(0.3);
    return Audio::Loudness();
  };
  mixer->parameters["Echo"] = -60;
  EXPECT_LT(rest(feet), 1e-4f);
  mixer->Set("Echo", 0);
  EXPECT_GT(rest(feet), 1e-3f);
  EXPECT_LT(rest(nullptr), 1e-4f);
}

TEST_F(AudioTest, GroupEndsItsOldestSound) {
  AddBoard();
  Sounds::Group("Steps")->voices = 2;
  Sounds::Play("Steps", "a");
  const float one = Loudness();
  for (int i = 0; i < 4; ++i) Sounds::Play("Steps", "a");
  scene.Frames(2);
  EXPECT_GT(Audio::Loudness(), one);
  EXPECT_LT(Audio::Loudness(), one * 2.1f);
  SceneObject& afar = SceneObject::Create("Afar");
  afar.SetPosition({0, 0, 100});
  for (int i = 0; i < 2; ++i) Sounds::Play("Steps", "a", afar);
  EXPECT_GT(Loudness(), one) << "what nobody hears ends nothing";
  Sounds::Stop("Steps");
  EXPECT_EQ(Loudness(), 0);
  Sounds::Group("Steps")->farDistance = 200;
  Sounds::Play("Steps", "a", afar);
  const float faint = Loudness();
  EXPECT_GT(faint, 0) << "a shot carries further";
  Sounds::Group("Steps")->nearDistance = 150;
  Sounds::Play("Steps", "a", afar);
  EXPECT_GT(Loudness(), 3 * faint) << "and a blast is as loud as here";
  SceneObject& here = SceneObject::Create("Here");
  for (int i = 0; i < 2; ++i) Sounds::Play("Steps", "a", here);
  Sounds::Stop("Steps", here);
  EXPECT_EQ(Loudness(), 0) << "the newest have ended those before them";
}

TEST_F(AudioTest, SoundsVary) {
  AddBoard();
  SoundGroup& steps = *Sounds::Group("Steps");
  steps.variations = {{.name = "a", .clip = Clip("Short"), .volume = 0.5f, .pitch = Vec2(0.25f)},
                      {.name = "b", .clip = Clip("Short")}};
  const Variation* last = nullptr;
  for (int step = 0; step < 20; ++step) {
    const Variation* next = steps.Choose("");
    EXPECT_NE(next, std::exchange(last, next)) << "never twice in a row";
  }
  Sounds::Play("Steps", "b");
  const float whole = Loudness();
  scene.Run(0.2);
  Sounds::Play("Steps", "a");
  EXPECT_NEAR(Loudness() / whole, 0.5f, 0.05f);
  scene.Run(0.2);
  EXPECT_GT(Audio::Loudness(), 0) << "what is low lasts longer";
}

TEST_F(AudioTest, StopsOnlyWhatAnObjectStarted) {
  AddBoard();
  SceneObject &one = SceneObject::Create("One"), &other = SceneObject::Create("Other");
  Sounds::Play("Steps", "a", one);
  Sounds::Stop("Steps", other);
  EXPECT_GT(Loudness(), 0);
  Sounds::Stop("Steps", one);
  EXPECT_EQ(Loudness(), 0);
  scene.Add<SoundEvents>().onEvent["Step"] = {{.group = "Steps", .variation = "a"}};
  Sounds::Fire("Step", one);
  EXPECT_GT(Loudness(), 0);
  Sounds::Stop("Steps", one);
  EXPECT_EQ(Loudness(), 0) << "an event's sounds are those of whoever fired it";
  Sounds::Play("Steps", "a", one, /*follow=*/true);
  const float near = Loudness();
  one.SetPosition({0, 0, 100});
  EXPECT_LT(Loudness(), near / 10) << "it goes with whoever makes it";
  Sounds::Play("Steps", "a", other, /*follow=*/true);
  other.Destroy();
  EXPECT_GT(Loudness(), near / 2) << "a blast outlives its grenade";
}

TEST_F(AudioTest, CreatorBringsNewNamesToTheBoard) {
  Sounds::Play("Steps");  // not ready: silent
  AddBoard();
  SoundGroupCreator& creator = scene.Add<SoundGroupCreator>("Creator");
  AddGroup("Steps", creator.Object());
  AddGroup("Doors", creator.Object());
  creator.Create();
  EXPECT_EQ(creator.Names(), std::vector<std::string>{"Doors"});
  EXPECT_TRUE(Sounds::Group("Doors"));
  Sounds::Play("Doors", "a");
  EXPECT_GT(Loudness(), 0);
  Sounds::RemoveGroup("Doors");
  EXPECT_EQ(Loudness(), 0);
  Sounds::Board()->Refresh();
  EXPECT_FALSE(Sounds::Group("Doors"));
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(AudioTest, EventsPlaySoundsAndMusic) {
  AddBoard().playlists["Battle"] = {"Sounds/Short", "Sounds/Long"};
  PlaylistPlayer& music = scene.Add<PlaylistPlayer>("Music");
  SoundEvents& events = scene.Add<SoundEvents>("Events");
  events.onEvent["SetBattleMusic"] = {{.playlist = "Battle"}};
  events.onEvent["Silence"] = {{.playlist = "-"}};
  EXPECT_EQ(Loudness(), 0);
  Sounds::Fire("SetBattleMusic", nullptr);
  scene.Run(0.5);  // the short clip is over, the long one plays
  EXPECT_GT(Audio::Loudness(), 0);
  Sounds::Board()->musicVolume = 0;
  EXPECT_EQ(Loudness(), 0);
  Sounds::Board()->musicVolume = 1;
  const float loudness = Loudness();
  EXPECT_GT(loudness, 0);
  Sounds::Group("Steps")->hush = 20;
  Sounds::Group("Steps")->variations[0].volume = 0;
  Sounds::Play("Steps", "a");
  EXPECT_NEAR(Loudness(), loudness / 10, loudness / 50) << "it steps back";
  Sounds::Stop("Steps");
  EXPECT_LT(Loudness(), loudness / 5) << "for longer than from shot to shot";
  scene.Run(11);
  EXPECT_NEAR(Loudness(), loudness, loudness / 10) << "and comes back";
  music.Play("Another");
  EXPECT_GT(Loudness(), 0) << "not in the middle of a bar";
  scene.Run(0.4);
  EXPECT_NEAR(Loudness(), loudness / 2, loudness / 5) << "it fades";
  music.Play("Battle");
  EXPECT_NEAR(Loudness(), loudness, loudness / 10) << "the old one is back at once if it is wanted again";
  music.Play("Another");
  scene.Run(1);
  EXPECT_EQ(Loudness(), 0) << "a tune makes room for the next";
  music.Play("Battle");
  EXPECT_GT(Loudness(), 0);
  Sounds::Fire("Silence", nullptr);
  EXPECT_EQ(Loudness(), 0);
  EXPECT_TRUE(music.IsReady());

  TestScene::Put("Sounds/Rest.wav", MakeWav(std::vector<std::int16_t>(48000)));
  Sounds::Board()->playlists["Turns"] = {"Sounds/Short", "Sounds/Rest"};
  music.Play("Turns");
  EXPECT_GT(Loudness(), 0);
  music.Play("Turns");  // again, as every new scene does: the list must go on
  scene.Run(0.1);
  EXPECT_EQ(Loudness(), 0) << "each tune has its turn";
  for (const bool isLoud : {false, true}) {
    music.Stop();
    music.Play("Turns");
    EXPECT_EQ(Loudness() > 0, isLoud) << "no battle begins like the last";
  }
}

TEST_F(AudioTest, EachSceneSaysWhatIsHeardThere) {
  AddBoard().playlists["Calm"] = {"Sounds/Long"};
  PlaylistPlayer& music = scene.Add<PlaylistPlayer>();
  music.startPlaylist = "Calm";
  EXPECT_GT(Loudness(), 0);
  music.Object().SetActive(false);
  EXPECT_EQ(Loudness(), 0) << "or a game that begins anew had two tunes at once";
  music.Object().SetActive(true);
  EXPECT_GT(Loudness(), 0);
  scene.Add<SoundEvents>().onStart = {{.playlist = "-"}};
  EXPECT_EQ(Loudness(), 0);
  for (const char* group : {"Doors", "Steps"})
    scene.Add<SoundEvents>().onEvent["Hit"] = {{.group = group, .variation = "a"}};
  Sounds::Fire("Hit", nullptr);
  EXPECT_GT(Loudness(), 0) << "the second listener's";
}

TEST_F(AudioTest, ALoudFightEndsNeitherMusicNorWhatHums) {
  AddBoard().playlists["Calm"] = {"Sounds/Long", "Sounds/Short"};
  scene.Add<PlaylistPlayer>().startPlaylist = "Calm";
  scene.Frames(2);
  Voices& voices = Voices::Current();
  const std::uint32_t hum = voices.Start({.clip = Clip("Long"), .loop = true}), tune = hum - 1;  // the tune came first
  std::uint32_t shot = 0;
  for (std::size_t i = 0; i < 2 * Voices::Most; ++i) shot = voices.Start({.clip = Clip("Short")});
  EXPECT_TRUE(voices.Find(tune) && voices.Find(hum));
  EXPECT_TRUE(voices.Find(shot - 1)) << "nor the shot before the last";
}

TEST_F(AudioTest, DamagedFileIsRefused) {
  TestScene::Put("Sounds/Broken.wav", MakeTone(1).substr(0, 1000));
  EXPECT_FALSE(Clip("Broken"));
  EXPECT_EQ(scene.Log(), "Error: Sounds/Broken: cut off or damaged\n");
}

TEST_F(AudioTest, RunsSilentlyWithoutACard) {
  AudioSource& source = scene.Add<AudioSource>();
  source.clip = Clip("Short");
  source.Play();
  Audio::OpenCard();
  const std::string log = scene.Log();
  if (log.empty()) GTEST_SKIP() << "There is a sound card";
  EXPECT_EQ(log, "Warning: No sound card: sounds run silently\n");
  source.Play();
  EXPECT_TRUE(source.IsPlaying());
  scene.Run(0.2);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  Audio::Heard();  // opens another device
  EXPECT_GT(Loudness(), 0) << "what one device has played is heard on the next, too";
}

}  // namespace
}  // namespace engine
