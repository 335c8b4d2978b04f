#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/render/Window.h"
#include "engine/samples/Battle.h"
#include "engine/samples/EffectsPipeline.h"
#include "engine/testing/TestScene.h"

namespace engine {

namespace {

using testing::HasSubstr;

// A running engine whose pictures are real, in a screen of this size.
struct PictureTest : testing::Test {
  TestScene scene{"[]", "content"};
  Output output = Window::Open(Output::Memory, 320, 180);
};

TEST_F(PictureTest, ADrawnFrameIsRepeatedToTheLastBit) {
  samples::Battle battle;
  scene.Frames(2);
  const std::string first = Window::Picture();
  scene.Frames(0);
  EXPECT_EQ(Window::Picture(), first);
  EXPECT_EQ(scene.Log(), "");
}

}  // namespace

}  // namespace engine
