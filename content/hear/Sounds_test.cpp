// What one can tell about a battle by ear alone.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "content/hear/Balance.h"
#include "content/hear/Impression.h"
#include "content/hear/Place.h"
#include "engine/assets/Json.h"
#include "engine/testing/TestScene.h"

namespace hear {
namespace {

using namespace engine;

struct Weapon {
  std::string name, sound;
  float range;
};

std::vector<Weapon> Catalogue() {
  const Json text = Json::parse(*ReadFile("content/catalogue/weapons.json"));
  std::vector<Weapon> weapons;
  for (const Json& row : text.at("weapons")) {
    const Json& family = text["families"].at(row.at("family").get<std::string>());
    weapons.push_back({.name = row.at("title"),
                       .sound = "Weapons/" + row.value("sound", family.at("sound").get<std::string>()),
                       .range = family["server"].value("max_distance", 0.f)});
  }
  return weapons;
}

// Decibels of the loudest pitch from 2 kHz on.
float Highs(const Impression& sound) {
  float most = -100;
  for (const Impression::Moment& moment : sound.Moments())
    most = std::max(most, *std::ranges::max_element(moment.begin() + 13, moment.end()));
  return most;
}

struct SoundsTest : testing::Test {
  Impression Hear(const std::string& sound, Vec3 from, Ear ear = Ear::Both) {
    EXPECT_TRUE(place.Play(sound, from)) << sound;
    return {place.Listen(0.7f), ear};
  }

  TestScene scene{"[]", "build/content"};
  Place place;
};

// No shot sounds exactly like the one before. Shots of two weapons must differ more than those of one.
TEST_F(SoundsTest, EachWeaponIsKnownByItsShot) {
  constexpr float MostWithinOne = 4.5f, LeastBetweenTwo = 5.5f;
  constexpr int Shots = 4;
  std::map<std::string, std::vector<Impression>> heard;
  for (const Weapon& weapon : Catalogue())
    for (int i = 0; i < Shots; ++i) heard[weapon.name].push_back(Hear(weapon.sound, {0, 0, 10}));
  for (const auto& [name, shots] : heard) {
    for (const auto& [other, theirs] : heard) {
      if (other < name) continue;
      std::vector<float> differences;
      for (const Impression& shot : shots)
        for (const Impression& their : theirs) differences.push_back(shot.DifferenceTo(their));
      if (name == other) {
        EXPECT_LT(std::ranges::max(differences), MostWithinOne) << name;
      } else {
        EXPECT_GT(std::ranges::min(differences), LeastBetweenTwo) << name << " and " << other << " sound alike";
      }
    }
  }
}

TEST_F(SoundsTest, AShotTellsHowFarAndFromWhere) {
  constexpr float Clearly = 3, Inaudible = -60;  // decibels
  for (const Weapon& weapon : Catalogue()) {
    SCOPED_TRACE(weapon.name);
    const auto from = [&](Vec3 where, Ear ear = Ear::Both) { return Hear(weapon.sound + ":1", where, ear); };
    const Impression near = from({0, 0, 5}), far = from({0, 0, std::max(weapon.range, 12.f)}),
                     behind = from({0, 0, -5});
    EXPECT_LT(far.Loudness(), near.Loudness() - Clearly);
    EXPECT_GT(far.Loudness(), Inaudible);
    EXPECT_LT(behind.Loudness(), near.Loudness() - 1);
    EXPECT_LT(Highs(behind), Highs(near) - Clearly);
    for (const float side : {-1.f, 1.f}) {
      const Vec3 aside(5 * side, 0, 5);
      const float left = from(aside, Ear::Left).Loudness(), right = from(aside, Ear::Right).Loudness();
      EXPECT_GT((right - left) * side, Clearly);
    }
  }
}

TEST(Sounds, ThatOneFightsByStandOutFromTheOthers) {
  const TestScene scene{"[]", "build/content"};
  for (const Balance& balance : MeasureBalance())
    EXPECT_GE(balance.difference, balance.wanted) << balance.louder << " above " << balance.softer;
}

TEST_F(SoundsTest, StepsBehindOneAreHeardOverTheMusic) {
  constexpr float Clearly = 6;  // decibels
  place.Play("Music/Battle");
  const Impression music(place.Listen(30), Ear::Both);
  place.Play("Music/");  // ends the music
  place.Listen(1);
  const Impression step = Hear("Body/Step", {0, -1.5f, -8});
  float most = 0;
  for (int pitch = 0; pitch < Impression::Pitches; ++pitch) {
    std::vector<float> usual;
    for (const Impression::Moment& moment : music.Moments()) usual.push_back(moment[pitch]);
    const auto loud = usual.begin() + std::ptrdiff_t(usual.size() * 9 / 10);
    std::ranges::nth_element(usual, loud);
    for (const Impression::Moment& moment : step.Moments()) most = std::max(most, moment[pitch] - *loud);
  }
  EXPECT_GT(most, Clearly);
}

// Eight rifles fire ten times a second, one of them mine, and I am hit.
TEST_F(SoundsTest, AFightOfEightIsntHarsh) {
  constexpr int Frames = 6;  // from shot to shot
  place.Play("Music/Battle");
  float peak = 0;
  for (int frame = 0; frame < 30 * Frames; ++frame) {
    for (int other = frame % Frames; other < 7; other += Frames)
      place.Play("Weapons/Rifle", Vec3(3 * (other - 3), 0, 4 + 2 * other));
    if (frame % Frames == 0) place.Play("Weapons/Rifle", Vec3(0.2f, -0.2f, 0.6f));
    if (frame % 15 == 0) place.Play("Battle/BattleSounds:hurt");
    for (const float sample : place.Listen(1 / 60.f)) peak = std::max(peak, std::abs(sample));
  }
  EXPECT_LT(peak, 1);
}

}  // namespace
}  // namespace hear
