#include "content/hear/Balance.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "content/hear/Impression.h"
#include "content/hear/Place.h"

namespace hear {
namespace {

constexpr std::string_view Silence = "silence", Music = "the battle's music", OwnRifle = "one's own rifle",
                           OwnSteps = "one's own steps", Hit = "a hit", Full = "what a loudspeaker bears",
                           Kill = "all at a kill";

constexpr int Takes = 6;  // how often each sound is played: no two takes are equal
using Heard = std::vector<Impression>;

struct Voice {
  std::string_view name;
  const char* sound;
  std::optional<engine::Vec3> from = {};
};
constexpr engine::Vec3 Hands{0.2f, -0.2f, 0.6f}, Feet{0, -1.5f, 0};
const Voice Voices[] = {{OwnRifle, "Weapons/Rifle", Hands},
                        {OwnSteps, "Body/Tread", Feet},
                        {"others' steps at 3 m", "Body/Step", Feet + engine::Vec3(0, 0, 3)},
                        {"others' steps at 10 m", "Body/Step", Feet + engine::Vec3(0, 0, 10)},
                        {"others' steps at 15 m", "Body/Step", Feet + engine::Vec3(0, 0, 15)},
                        {Hit, "Battle/BattleSounds:hit"}};
// All sounds that one hears at once while killing somebody who has fired back.
const Voice AtAKill[] = {{OwnRifle, "Weapons/Rifle", Hands},
                         {Hit, "Battle/BattleSounds:headshot"},
                         {Kill, "Battle/BattleSounds:kill"},
                         {"a medal", "Battle/BattleSounds:medal"},
                         {"the last rounds", "Battle/BattleSounds:low_ammo"},
                         {"pain", "Battle/BattleSounds:hurt"},
                         {"his rifle", "Weapons/Rifle", engine::Vec3(0, 0, 3)}};

float Loudness(const Heard& heard) {
  float sum = 0;
  for (const Impression& take : heard) sum += take.Loudness();
  return sum / float(heard.size());
}

// How far one sound stands out from another that begins at the same time: the mean of all takes.
float StandsOut(const Heard& heard, const Heard& beside) {
  float sum = 0;
  for (int i = 0; i < Takes; ++i) sum += heard[i].StandsOutFrom(beside[i]);
  return sum / Takes;
}

float PeakAtAKill(Place& place) {
  float peak = 0;
  for (int i = 0; i < 2 * Takes; ++i) {
    for (const Voice& voice : AtAKill) place.Play(voice.sound, voice.from);
    for (const float sample : place.Listen(1)) peak = std::max(peak, std::abs(sample));
  }
  return 20 * std::log10(peak);
}

}  // namespace

std::vector<Balance> MeasureBalance() {
  Place place;
  std::map<std::string_view, Heard> heard;
  for (const auto& [name, sound, from] : Voices) {
    for (int i = 0; i < Takes; ++i) {
      place.Play(sound, from);
      heard[name].emplace_back(place.Listen(1), Ear::Both);
    }
  }
  const float atAKill = PeakAtAKill(place);
  place.Play("Music/Battle");
  heard[Music].emplace_back(place.Listen(30), Ear::Both);

  const auto above = [&](std::string_view louder, std::string_view softer, float wanted) {
    return Balance{louder, softer, Loudness(heard.at(louder)) - Loudness(heard.at(softer)), wanted};
  };
  return {above(OwnRifle, Music, 12),
          above(OwnRifle, "others' steps at 3 m", 3),
          above("others' steps at 15 m", Music, 1),
          above("others' steps at 10 m", OwnSteps, 3),
          {OwnSteps, Silence, Loudness(heard.at(OwnSteps)) + 100, 40},
          {Hit, OwnRifle, StandsOut(heard.at(Hit), heard.at(OwnRifle)), 6},
          {Full, Kill, -atAKill, 1}};
}

}  // namespace hear
