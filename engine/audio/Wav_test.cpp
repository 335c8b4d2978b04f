#include "engine/audio/Wav.h"

#include <gtest/gtest.h>

#include <random>

namespace engine {
namespace {

using Samples = std::vector<std::int16_t>;

const char* FaultOf(const std::string& bytes) {
  const char* fault = "";
  EXPECT_FALSE(ReadWav(bytes, fault));
  return fault;
}

TEST(Wav, ReadsSamples) {
  const char* fault = nullptr;
  const auto wav = ReadWav(MakeWav(Samples{1, -2, 32767}, {.rate = 22050}), fault);
  ASSERT_TRUE(wav);
  EXPECT_EQ(wav->samples, (Samples{1, -2, 32767}));
  EXPECT_EQ(wav->rate, 22050);
}

TEST(Wav, RefusesWhatItCantPlay) {
  const std::string good = MakeWav(Samples{1, 2, 3});
  EXPECT_STREQ(FaultOf(""), "no WAV file");
  EXPECT_STREQ(FaultOf("RIFF1234AVI " + good), "no WAV file");
  EXPECT_STREQ(FaultOf(good.substr(0, good.size() - 1)), "cut off or damaged");
  EXPECT_STREQ(FaultOf(MakeWav(Samples{1, 2}, {.channels = 2})), "not 16 bits on one channel");
  EXPECT_STREQ(FaultOf(MakeWav(Samples{1, 2}, {.rate = 0})), "sample rate out of range");
  EXPECT_STREQ(FaultOf(MakeWav(Samples{})), "no sound in it");
}

// With address checks on, reading past the end would stop here.
TEST(Wav, SurvivesDamage) {
  std::mt19937 random(1);
  const std::string good = MakeWav(Samples{1, 2, 3, 4, 5, 6, 7, 8});
  for (int i = 0; i < 100000; ++i) {
    std::string bad = good.substr(0, random() % (good.size() + 1));
    for (int changes = 0; changes < 3 && !bad.empty(); ++changes)
      bad[random() % bad.size()] = static_cast<char>(random());
    const char* fault = nullptr;
    const auto wav = ReadWav(bad, fault);
    if (wav) ASSERT_LE(wav->samples.size() * 2, bad.size());
  }
}

}  // namespace
}  // namespace engine
