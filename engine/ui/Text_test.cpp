#include "engine/ui/Text.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/TextBlock.h"

namespace engine {
namespace {

struct Texts : testing::Test {
  TestScene scene;
  Text& text = AddText(scene.Add<Canvas>().Object());

  static Text& AddText(SceneObject& canvas) {
    SceneObject& object = SceneObject::Create("Text", canvas);
    object.Add<UiRect>().SetSizeDelta({400, 200});
    return object.Add<Text>();
  }
  std::size_t Glyphs() const {
    UiMesh mesh;
    text.Build(mesh);
    return mesh.size() / 6;
  }
};

TEST_F(Texts, StandWhereTheirAlignmentSays) {
  text.text = "Hi";
  const Vec2 size = text.Preferred(1000);
  for (Align align : {Align::TopLeft, Align::Center, Align::BottomRight}) {
    text.alignment = align;
    UiMesh mesh;
    text.Build(mesh);
    Vec2 low(1e9f), high(-1e9f);
    for (const UiVertex& vertex : mesh) {
      low = glm::min(low, vertex.position);
      high = glm::max(high, vertex.position);
    }
    const Vec2 expected = (PartOf(align) - 0.5f) * (Vec2(400, 200) - size) * Vec2(1, -1);
    EXPECT_NEAR((low.x + high.x) / 2, expected.x, 4) << int(align);
    EXPECT_NEAR((low.y + high.y) / 2, expected.y, 8) << int(align);
  }
}

TEST_F(Texts, ShowWhateverTheyAreGiven) {
  struct Case {
    std::string text;
    bool markup;
    std::size_t glyphs;
  };
  const Case cases[] = {
      {"a b", false, 2},
      {"<color=#FF0000>x</color>", false, 24},  // in a player's name even tags stay as typed
      {"<color=#FF0000>x</color><b>y</b>", true, 2},
      {"<color=red>x<size=9999>y</b>", true, 28},  // no known tags, and an end without a beginning
      {"a\xFF\xC3", false, 3},                     // broken UTF-8
      {"\xED\xA0\x80", false, 1},                  // half of a surrogate pair
      {std::string("a\0\x01\x7F"
                   "b",
                   5),
       false, 2},
      {std::string(100'000, 'x'), false, 4000},
      {"\u202E\u200Bab", false, 2},  // signs without a shape; the first could turn the text around
      {"", false, 0},
  };
  for (const Case& one : cases) {
    text.text = one.text;
    text.markup = one.markup;
    EXPECT_EQ(Glyphs(), one.glyphs) << one.text.substr(0, 40);
  }
}

TEST_F(Texts, NoTwoLettersShareAPlaceInTheirPicture) {
  text.fontSize = 8;
  const auto overlaps = [this](char last) {
    text.text.clear();
    for (char letter = '!'; letter <= last; ++letter) text.text += letter;
    scene.Frames();
    UiMesh mesh;
    text.Build(mesh);
    EXPECT_EQ(mesh.size(), 6 * text.text.size());
    int count = 0;
    for (std::size_t a = 0; a < mesh.size(); a += 6) {
      for (std::size_t b = 0; b < a; b += 6) {
        const Vec2 shared = glm::min(mesh[a + 2].uv, mesh[b + 2].uv) - glm::max(mesh[a].uv, mesh[b].uv);
        count += shared.x > 1e-5f && shared.y > 1e-5f;
      }
    }
    return count;
  };
  EXPECT_EQ(overlaps('Z'), 0);
  while (GlyphTexture::Current().Add(900, 300, std::vector<unsigned char>(900 * 300)).size.x > 0) continue;
  scene.Frames();
  EXPECT_EQ(overlaps('~'), 0) << "after it was full";
}

TEST_F(Texts, KeepTheirColourInBoldWords) {
  text.markup = true;
  text.text = "<color=#FF0000>x<b>x</b></color>";
  text.color.a = 0.5f;
  UiMesh mesh;
  text.Build(mesh);
  for (const UiVertex& vertex : mesh) EXPECT_EQ(vertex.rgba, ToRgba({1, 0, 0, 0.5f})) << "it fades with the others";
  EXPECT_LT(mesh.back().edge, mesh.front().edge) << "bold letters reach further out";
}

TEST_F(Texts, BreakBetweenWordsAndShrinkToFit) {
  text.fontSize = 40;
  text.text = "several words that need more than one line";
  const float line = text.Preferred(1e6f).y;
  EXPECT_NEAR(text.Preferred(400).y / line, 3, 1.1f);
  EXPECT_LE(text.Preferred(400).x, 400);
  EXPECT_TRUE(text.Fits());
  text.text += text.text + text.text;
  EXPECT_FALSE(text.Fits());
  text.minFontSize = 12;
  EXPECT_TRUE(text.Fits());
  text.wrap = false;
  EXPECT_EQ(text.Preferred(400).y, line);

  text.wrap = true;
  text.fontSize = 60;
  text.text = "Benachrichtigungen";  // fits into two lines, but only as a broken word
  text.minFontSize = 0;
  EXPECT_FALSE(text.Fits());
  text.minFontSize = 12;
  EXPECT_TRUE(text.Fits());

  for (int i = 0; i < 6; ++i) text.text += " " + text.text;
  EXPECT_FALSE(text.Fits());
  UiMesh mesh;
  text.Build(mesh);
  for (const UiVertex& vertex : mesh) ASSERT_GT(vertex.position.y, -110) << "it ends with its rectangle";
}

TEST_F(Texts, EndInDotsWhereNoMoreHasRoom) {
  UiMesh mesh;
  const auto last = [&] {
    mesh.clear();
    text.Build(mesh);
    return mesh.back().uv;
  };
  text.text = "…";
  const Vec2 dots = last();
  text.minFontSize = text.fontSize;
  for (const char* name : {"Maximilian Wolff", "Белоснежка Мария", "WWWWWWWWWWWWWWWW"}) {
    text.text = name;
    text.wrap = false;
    RectOf(text.Object())->SetSizeDelta({400, 50});
    EXPECT_EQ(last() == dots, !text.Fits()) << name;
    RectOf(text.Object())->SetSizeDelta({150, 50});
    EXPECT_EQ(last(), dots) << name;
    EXPECT_LT(Glyphs(), 16u) << name;
    EXPECT_LT(mesh.back().position.x, 75 + 6) << name << " ends with its rectangle";
    text.wrap = true;
    RectOf(text.Object())->SetSizeDelta({130, 50});  // room for one line
    EXPECT_EQ(last(), dots) << name;
  }
  text.wrap = false;
  text.text = "Ann …";
  RectOf(text.Object())->SetSizeDelta({text.Preferred(1000).x + 1, 50});
  text.text = "Ann…";
  last();
  const Vec2 end = mesh.back().position;
  text.text = "Ann Wolff";
  last();
  EXPECT_EQ(mesh.back().position, end) << "without a gap before them";
  RectOf(text.Object())->SetSizeDelta({130, 50});
  text.text = "انضم اللاعب إلى المعركة عند الجسر الشمالي";
  text.wrap = false;
  EXPECT_NE(last(), dots);
  EXPECT_EQ(mesh[5].uv, dots) << "what is read from the right ends at the left";
}

TEST(VisualOrder, JoinsAndTurnsArabicOnly) {
  EXPECT_EQ(ToVisualOrder("Hello Мир 123"), "Hello Мир 123");
  // "marhaba" as joined forms from left to right; the digits keep their order.
  EXPECT_EQ(ToVisualOrder("مرحبا 12"), "12 \uFE8E\uFE92\uFEA3\uFEAE\uFEE3");
  EXPECT_EQ(ToVisualOrder("ab\nمر"), "ab\n\uFEAE\uFEE3");
  EXPECT_EQ(ToVisualOrder("لا"), "\uFEFB") << "two letters that are one";
}

TEST_F(Texts, SentencesAreReadFromTheirOwnSide) {
  struct Case {
    std::string text;
    bool beginsAtTheLeft;
  };
  const Case cases[] = {{"The player عمر has joined the battle at the northern bridge", true},
                        {ToVisualOrder("انضم اللاعب Ann إلى المعركة عند الجسر الشمالي"), false}};
  for (const Case& one : cases) {
    const TextBlock block(one.text, nullptr, false);
    const std::vector<TextBlock::Line> lines = block.Break(400, 40).lines;
    EXPECT_GT(lines.size(), 1u);
    EXPECT_EQ(lines.front().first == 0, one.beginsAtTheLeft) << one.text;
  }
  const auto shapes = [](std::string_view name) {
    const TextBlock block(name, nullptr, false);
    std::vector<unsigned> glyphs;
    for (std::size_t i = 0; i < block.Break(1000, 40).lines.front().count; ++i) {
      glyphs.push_back(block.LetterAt(i).glyph);
    }
    return glyphs;
  };
  EXPECT_EQ(shapes("عمر"), shapes(ToVisualOrder("عمر"))) << "a player's name, which no text file has";
}

TEST(Letters, AreMadeCapitals) { EXPECT_EQ(ToUpper("añÿ łž ελλάς ёжик ґ 1ß"), "AÑŸ ŁŽ ΕΛΛΆΣ ЁЖИК Ґ 1ß"); }

}  // namespace
}  // namespace engine
