#include "game/gui/dialogs/SimpleDialog.h"

#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"
#include "game/gui/TestGui.h"

namespace game {
namespace {

struct SimpleDialogTest : GuiTest {
  SimpleDialogTest() {
    Locale::Load("en", "en");
    EXPECT_TRUE(Locale::AddStrings(R"({"wait": "Back in {0} {here}", "no": "No way", "price": "{0} of {1}"})"));
  }
  // What the dialog's title, text and buttons say; locked buttons in brackets.
  std::string Texts() {
    std::string texts;
    for (const Ref<Text>& text : dialog->Object().FindAllInChildren<Text>()) {
      const Ref<engine::Button> button = text->Object().FindInParents<engine::Button>();
      texts += (button && !button->interactable ? "[" + text->text + "]" : text->text) + "|";
    }
    return texts;
  }
  Ref<SimpleDialog> dialog = Manager().Show<SimpleDialog>();
};

TEST_F(SimpleDialogTest, IsInitializedOnce) {
  dialog->InitOptionalButton("Shop", "coin", {});
  dialog->InitOkDialog({.title = "one", .text = "price", .okText = "1500", .arguments = {"1", "2"}});
  EXPECT_EQ(Texts(), "ONE|1 of 2|1 500|");
  scene.Errors();
  dialog->InitYesNoDialog({.title = "other", .text = "text"});
  EXPECT_EQ(Texts(), "ONE|1 of 2|1 500|");
  EXPECT_EQ(scene.Errors(), "Error: SimpleDialog already inited like Ok\n");
}

TEST_F(SimpleDialogTest, EachAnswerHasItsWords) {
  dialog->InitYesNoDialog({.title = "t", .text = "price", .yesText = "y", .noText = "no", .arguments = {"1", "2"}});
  EXPECT_EQ(Texts(), "T|1 of 2|No way|y|");
  EXPECT_FALSE(dialog->Object().FindChild("mainFrame")->Find<Image>()->overrideSprite) << "a title has its band";
}

TEST_F(SimpleDialogTest, CountsDownAndFinishesOnce) {
  int finished = 0;
  dialog->InitOkDialogWithTimer({.title = "t", .text = "wait", .okText = "ok"}, 2.5f, [&] { ++finished; });
  std::string story;
  for (int i = 0; i < 4; ++i, scene.Run(1)) story += Texts();
  EXPECT_EQ(story, "T|Back in 2 s {here}|ok|T|Back in 1 s {here}|ok|T|Back in 0 s {here}|ok|T|Back in 0 s {here}|ok|");
  EXPECT_EQ(finished, 1);
}

TEST_F(SimpleDialogTest, CountsMonthsToo) {
  dialog->InitOkDialogWithTimer({.title = "t", .text = "wait", .okText = "ok"}, 30 * 86400, {});
  scene.Run(1);
  EXPECT_EQ(Texts(), "T|Back in 29 d 23 h {here}|ok|");
}

TEST_F(SimpleDialogTest, ADelayedButtonTellsItsTime) {
  dialog->InitDelayedYesNoDialog({.title = "t", .text = "b", .yesText = "y"}, SimpleDialog::ButtonType::No, "no");
  std::string story;
  for (int i = 0; i < 4; ++i, scene.Run(1.01)) story += Texts() + " ";
  EXPECT_EQ(story, "T|b|[No way(3)]|y| T|b|[No way(2)]|y| T|b|[No way(1)]|y| T|b|No way|y| ");
}

}  // namespace
}  // namespace game
