// Plays sounds at any place, as somebody in a battle hears them, and tells what an ear makes of them.
#include <algorithm>
#include <cstdio>

#include "content/hear/Balance.h"
#include "content/hear/Impression.h"
#include "content/hear/Place.h"
#include "engine/audio/Audio.h"
#include "engine/audio/Wav.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"

namespace {

using namespace hear;

constexpr const char* Help = R"(hear FILE.wav SECONDS SOUND...
  SOUND   "Weapons/Rifle", "Battle/BattleSounds:hit" or "Music/Battle";
          "Body/Step@-3,0,-8" comes from there: metres to the right, up and ahead; "Body/Step@-3,0,-8,0.5" half a second later
hear balance
  tells whether one hears in a battle what one fights by: own shots and others' steps above the music
)";

struct Cue {
  std::string sound;
  std::optional<engine::Vec3> place;
  float time = 0;
};

Cue ReadCue(const std::string& word) {
  Cue cue{.sound = word.substr(0, word.find('@'))};
  engine::Vec3 place(0);
  if (std::sscanf(word.c_str() + cue.sound.size(), "@%f,%f,%f,%f", &place.x, &place.y, &place.z, &cue.time) >= 3)
    cue.place = place;
  return cue;
}

void Tell(std::span<const float> samples) {
  const Impression all(samples, Ear::Both), left(samples, Ear::Left), right(samples, Ear::Right);
  std::printf("%.1f dB, to the left %+.1f, peak %.2f; around %.0f Hz; loudest after %.2f s, lasts %.2f s\n",
              all.Loudness(), left.Loudness() - right.Loudness(), std::max(left.Peak(), right.Peak()), all.Centre(),
              all.Attack(), all.Length());
}

int TellBalance() {
  int missed = 0;
  for (const Balance& balance : MeasureBalance()) {
    missed += !balance.Holds();
    std::printf("%-22s %6.1f dB above %-20s at least %3.0f%s\n", balance.louder.data(), balance.difference,
                balance.softer.data(), balance.wanted, balance.Holds() ? "" : "  <--");
  }
  return missed > 0;
}

}  // namespace

int main(int count, char** words) {
  const bool isBalance = count == 2 && words[1] == std::string_view("balance");
  if (count < 4 && !isBalance) {
    std::fputs(Help, stderr);
    return 1;
  }
  const engine::TemporaryFolder data;
  const engine::Engine engine({.content = "build/content", .data = data.Path()});
  if (isBalance) return TellBalance();
  Place place;
  std::vector<Cue> cues;
  for (int i = 3; i < count; ++i) cues.push_back(ReadCue(words[i]));
  std::ranges::stable_sort(cues, {}, &Cue::time);

  std::vector<float> heard;
  const auto listenUntil = [&](float time) {
    const std::vector<float> more = place.Listen(time - float(heard.size()) / 2 / engine::Audio::Rate);
    heard.insert(heard.end(), more.begin(), more.end());
  };
  for (const Cue& cue : cues) {
    listenUntil(cue.time);
    if (!place.Play(cue.sound, cue.place)) {
      std::fprintf(stderr, "there is no sound %s\n", cue.sound.c_str());
      return 1;
    }
  }
  listenUntil(float(std::atof(words[2])));
  Tell(heard);
  return engine::WriteFile(words[1], engine::MakeWav(heard, {.rate = engine::Audio::Rate, .channels = 2})) ? 0 : 1;
}
