#include "engine/ui/UiPicture.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

constexpr std::string_view pieces = R"(
piece Label text="" size=34
  text fill Text $text fontSize=$size color=#EAF1F7 alignment=Center
piece Button text="" color=#2F6FE4
  button 300x96 Image color=$color Button
    label fill 16,10 Label $text size=36
)";

// A dialog with three faults. Its ring is three quarters full, and masks the bar that stands on it.
constexpr std::string_view dialog = R"(
Dialog fill Image color=#203040
  frame center 930x710 Image color=#34506C
    title top 24,34 *x70 Label "Lost"
    ring center 200x200 Image color=#E23B2E draw=Filled fill=Radial fillFrom=Top fillAmount=0.75 Mask
      inner center 400x40 Image color=#EAF1F7
    buttons bottom 0,40 *x96 Row spacing=32 childAlignment=Center
      ok Button "OK"
      no Button "A text that is far too long for its small button" color=#E23B2E
    one center 0,-150 300x60 Label "One"
    other center 20,-170 300x60 Label "Another"
    full center -380,-250 100x100 Column
      row 100x60
      row2 100x60
    later fill CanvasGroup alpha=0 blocksTouches=false
      go Button "Go"
)";

struct UiPicture : testing::Test {
  TestScene scene;
  const std::filesystem::path pictures = Folders::Data() / "pictures";

  UiPicture() {
    std::filesystem::create_directory_symlink(std::filesystem::absolute("content/shaders"),
                                              Folders::Content() / "shaders");
    Window::Open(Output::Memory);
    TestScene::Put("Gui/Pieces/All.ui", std::string(pieces));
  }

  // The colour of a saved picture as #RRGGBB, at so many canvas units from its middle.
  int ColorAt(const std::string& name, Vec2 fromMiddle) {
    TestScene::Put(name + ".png", ReadFile(pictures / (name + ".png")).value_or(""));
    const Ref<Texture> texture = Resources::Load<Texture>(name);
    if (!texture) return -1;
    const Vec2 size(texture->Settings().width, texture->Settings().height);
    const float scale = std::sqrt(size.x / 1920 * size.y / 1080);
    const Vec2 at = glm::clamp(size / 2.0f + fromMiddle * scale, Vec2(2), size - 2.0f);
    const std::vector<std::uint8_t> pixels = texture->Read();
    const std::uint8_t* pixel = &pixels[(std::size_t(at.y) * std::size_t(size.x) + std::size_t(at.x)) * 4];
    return pixel[0] << 16 | pixel[1] << 8 | pixel[2];
  }
};

TEST_F(UiPicture, ADialogOnScreensOfEveryShape) {
  TestScene::Put("Gui/Dialog.ui", std::string(dialog));
  // On each screen three faults: the long text, the text over another text, and the full column.
  EXPECT_EQ(DrawUiPictures("Gui/Dialog", {.folder = pictures}), 12);
  struct Spot {
    Vec2 fromMiddle;
    int rgb;
  };
  const Spot spots[] = {{{-900, 0}, 0x203040}, {{0, 200}, 0x34506C}, {{50, 50}, 0xE23B2E},    {{50, 0}, 0xEAF1F7},
                        {{-50, 50}, 0x34506C}, {{150, 0}, 0x34506C}, {{-300, -300}, 0x2F6FE4}};
  for (const char* size : {"1280x720", "1600x720", "960x720"}) {
    for (const Spot& spot : spots) {
      const int found = ColorAt("Gui/Dialog-" + std::string(size), spot.fromMiddle);
      for (int shift : {0, 8, 16}) {
        EXPECT_NEAR(found >> shift & 255, spot.rgb >> shift & 255, 3) << size << " " << spot.fromMiddle.x;
      }
    }
  }
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(UiPicture, LettersMayComeLater) {
  for (std::string letter : {"█", "◆"}) {
    TestScene::Put("Gui/" + letter + ".ui", "Top fill Label \"" + letter + "\" size=400");
    EXPECT_EQ(DrawUiPictures("Gui/" + letter, {.folder = pictures, .screens = {{960, 540}}}), 0);
    EXPECT_GT(ColorAt("Gui/" + letter + "-960x540", {0, 0}) & 255, 0xF0) << letter;
  }
}

}  // namespace
}  // namespace engine
