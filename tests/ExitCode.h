#pragma once
#include <gtest/gtest.h>

namespace game {

// What programs return that look on as tests do, and aren't any.
inline int ExitCode(bool isGood) { return isGood && !testing::UnitTest::GetInstance()->Failed() ? 0 : 1; }

}  // namespace game
