#include "content/hear/Balance.h"

#include <map>

#include "content/hear/Impression.h"
#include "content/hear/Place.h"

namespace hear {
namespace {

constexpr std::string_view Silence = "silence", Music = "the battle's music", OwnSteps = "one's own steps";

struct Voice {
  std::string_view name;
  const char* sound;
  std::optional<engine::Vec3> from = {};
};
constexpr engine::Vec3 Hands{0.2f, -0.2f, 0.6f}, Feet{0, -1.5f, 0};
const Voice Voices[] = {{"one's own rifle", "Weapons/Rifle", Hands},
                        {OwnSteps, "Body/Tread", Feet},
                        {"others' steps at 10 m", "Body/Step", Feet + engine::Vec3(0, 0, 10)},
                        {"others' steps at 15 m", "Body/Step", Feet + engine::Vec3(0, 0, 15)}};

constexpr Balance Wanted[] = {{"one's own rifle", Music, 0, 12},
                              {"others' steps at 15 m", Music, 0, 1},
                              {"others' steps at 10 m", OwnSteps, 0, 3},
                              {OwnSteps, Silence, 0, 40}};

// The loudest of several: no two takes are equal, and no bar of the music.
std::map<std::string_view, float> Listen() {
  constexpr int Takes = 6;
  std::map<std::string_view, float> loudness{{Silence, -100}};
  Place place;
  for (const auto& [name, sound, from] : Voices) {
    float sum = 0;
    for (int i = 0; i < Takes; ++i) {
      place.Play(sound, from);
      sum += Impression(place.Listen(1), Ear::Both).Loudness();
    }
    loudness[name] = sum / Takes;
  }
  place.Play("Music/Battle");
  loudness[Music] = Impression(place.Listen(30), Ear::Both).Loudness();
  return loudness;
}

}  // namespace

std::vector<Balance> MeasureBalance() {
  const std::map<std::string_view, float> loudness = Listen();
  std::vector<Balance> all(std::begin(Wanted), std::end(Wanted));
  for (Balance& one : all) one.difference = loudness.at(one.louder) - loudness.at(one.softer);
  return all;
}

}  // namespace hear
