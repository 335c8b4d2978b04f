// All screens from their files, in every language, on wide, usual and nearly square displays.
#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"
#include "engine/ui/UiPicture.h"
#include "game/data/texts/Locale.h"

namespace game {
namespace {

struct Screens : testing::TestWithParam<const char*> {};

TEST_P(Screens, HaveRoomForAllTheirTexts) {
  const TestScene scene("[]", "build/content");
  Locale::Load(GetParam(), GetParam());
  EXPECT_EQ(DrawUiPictures("all", {.saves = false}), 0) << "the lines above tell where";
}

INSTANTIATE_TEST_SUITE_P(In, Screens, testing::Values("en", "ru"),
                         [](const auto& language) { return std::string(language.param); });

}  // namespace
}  // namespace game
