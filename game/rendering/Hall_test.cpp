// The lobby's hall, as players see it.
#include "engine/testing/StoredPicture.h"
#include "game/rendering/TestHall.h"

namespace game {
namespace {

TEST_F(TestHall, LooksAsStoredInEachPreset) {
  people[1]->PlayerAnimator()->SetFloat("Emoji", 1);
  people[1]->PlayerAnimator()->Play("Emojis");
  Window::Resize(64, 36);
  scene.Run(0.8);  // the exposure adapts to the light
  Window::Resize(960, 540);
  for (const char* preset : {"low", "medium", "high"}) {
    UsePreset(preset);
    scene.Frames();
    EXPECT_EQ(Rendering::LodBias() < 1, std::string_view(preset) == "low") << "what is far away is drawn simply";
    // With this tolerance people's clothes may change a little without a new stored picture.
    ExpectStoredPicture(std::string("game/rendering/pictures/hall-") + preset + ".png", 3);
  }
}

}  // namespace
}  // namespace game
