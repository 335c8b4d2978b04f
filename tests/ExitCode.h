#pragma once
#include <gtest/gtest.h>

namespace game {

// For programs that watch the game as tests do, but aren't tests themselves.
inline int ExitCode(bool isGood) { return isGood && !testing::UnitTest::GetInstance()->Failed() ? 0 : 1; }

}  // namespace game
