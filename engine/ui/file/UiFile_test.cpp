#include "engine/ui/UiFile.h"

#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Overlaps.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

struct TestDialog : Component {
  struct Prize {
    std::string name;
    int count = 0;
  };
  Vec2 defaultSize{0};
  Ref<Text> m_title, m_text;
  Ref<Graphic> m_icon;
  std::vector<Ref<Button>> m_buttons;
  std::vector<Prize> prizes;
  int answer = -1;

  void OnOk() { answer = 0; }
  void Choose(int which) { answer = which; }

  static void Fields(auto&& field) {
    field(Names<&TestDialog::defaultSize, &TestDialog::m_title, &TestDialog::m_text, &TestDialog::m_buttons,
                &TestDialog::prizes, &TestDialog::OnOk, &TestDialog::Choose>);
    field("_icon", &TestDialog::m_icon, Optional);
  }
};
const Registered<TestDialog> registered;

constexpr std::string_view pieces = R"(
let bone=#EAF1F7
piece Label text="" size=34 color=$bone
  text fill Text $text fontSize=$size color=$color alignment=Center
piece Button text=""
  button 300x96 Image color=#203040 Button
    label fill 16,10 Label $text size=36
piece Panel
  panel fill Image
    children fill 20
)";

constexpr std::string_view dialog = R"(
# A title, two texts and two buttons.
Dialog fill TestDialog defaultSize=930,710 prizes=[[soft 5] ["hard cash" 1]]
  frame center 930x710 Panel
    @_title top 24,34 *x70 Label "LOST"
    @_text fill 48,120,48,140 Label "The connection was lost.\nTry again?" size=38
    hint bottom 0,150 600x40 Label "$5 for free"
    buttons bottom 0,20 *x96 Row spacing=32 childAlignment=Center
      back fill LayoutSize ignored=true
      @_buttons[] Button "OK" clicked=OnOk
      @_buttons[] off Button "NO" clicked=Choose(3)
)";

TEST(UiFile, ADialogIsReadyToUse) {
  TestScene scene;
  TestScene::Put("Gui/Pieces/Basic.ui", std::string(pieces));
  TestScene::Put("Gui/Dialog.ui", std::string(dialog));
  SceneObject& canvas = scene.Add<Canvas>().Object();
  const Ref<TestDialog> original = Resources::Load<TestDialog>("Gui/Dialog");
  ASSERT_TRUE(original);
  const Ref<TestDialog> copy = SceneObject::Copy(original->Object(), {.parent = canvas}).Find<TestDialog>();
  scene.Frames();
  EXPECT_EQ(scene.Log(), "");
  EXPECT_EQ(copy->defaultSize, Vec2(930, 710));
  EXPECT_EQ(copy->prizes.at(1).name, "hard cash");
  EXPECT_EQ(copy->m_text->text, "The connection was lost.\nTry again?");
  EXPECT_EQ(copy->m_text->fontSize, 38);
  EXPECT_EQ(RectOf(copy->Object())->Size(), Vec2(1920, 1080));
  EXPECT_EQ(RectOf(copy->m_title->Object())->Size(), Vec2(890 - 48, 70));
  ASSERT_EQ(copy->m_buttons.size(), 2u);
  const Ref<Button> ok = copy->m_buttons[0], no = copy->m_buttons[1];
  EXPECT_EQ(ok->Object().Path(), "Test/Dialog/frame/children/buttons/_buttons1");
  EXPECT_EQ(RectOf(ok->Object())->Size(), Vec2(300, 96));
  EXPECT_NEAR(ok->Object().Position().x, 960, 0.01);
  no->clicked.Raise();
  EXPECT_EQ(copy->answer, 3);
  ok->clicked.Raise();
  EXPECT_EQ(copy->answer, 0);
}

TEST(UiFile, AReferenceMeansWhatStandsBelowIt) {
  TestScene scene;
  TestScene::Put("Gui/Two.ui", R"(Two
  left Button target=mark
    mark Image
  right Button target=mark
    mark Image
)");
  for (const Ref<Button>& button : Resources::Load<SceneObject>("Gui/Two")->FindAllInChildren<Button>(Which::All)) {
    EXPECT_EQ(button->target->Object().Parent(), Ref(button->Object()));
  }
}

TEST(UiFile, EveryFaultIsToldWithItsLine) {
  TestScene scene;
  TestScene::Put("Gui/Pieces/Basic.ui", std::string(pieces));
  TestScene::Put("Gui/Pieces/Bad.ui", "piece Bad width=$bone\n  bad Imagee\npiece Panel\n  panel fill\n");
  TestScene::Put("Gui/Broken.ui", R"(Dialog fill TestDialog defaultSize=930
  frame centre 930x710 Panel
    @_titel Label "x" colour=#112233
    @_text fill Image alignment=Centre
    ok Buton "OK"
    no Button "NO" clicked=OnOkk size=1
    text fill Text "x" fontSize=big color=$bonne alignment=Centre
      tooDeep Bad
    picture Image "nowhere" color=red fill=Radial fill=Vertical
    twin off
    twin Image Button target=twin
    late Button target=ok
    left Button target=mark
      mark Image
    right Button target=mark
      mark Image
    both Button target=mark
)");
  std::string found;
  for (const UiProblem& problem : CheckUi("Gui/Broken.ui")) found += problem.Text() + "\n";
  EXPECT_EQ(found, R"(Gui/Broken.ui:1: '930' isn't 2 numbers
Gui/Broken.ui:1: TestDialog.title is not set
Gui/Broken.ui:1: TestDialog.text is not set
Gui/Broken.ui:2: don't understand 'centre'; did you mean center?
Gui/Broken.ui:3: no field 'colour' on Label; did you mean color?
Gui/Broken.ui:3: no component above has a field '_titel' in its Fields; did you mean title?
Gui/Broken.ui:4: no field 'alignment' on Image
Gui/Broken.ui:4: 'text' of TestDialog needs Text on this element
Gui/Broken.ui:5: no component or piece 'Buton'; did you mean Button?
Gui/Broken.ui:6: no field 'size' on Button
Gui/Broken.ui:6: no component above has a method 'OnOkk' in its Fields; did you mean OnOk?
Gui/Broken.ui:7: unknown $bonne; did you mean bone?
Gui/Broken.ui:7: 'big' isn't a number
Gui/Broken.ui:7: 'Centre' isn't one of Align; did you mean Center?
Gui/Broken.ui:9: 'fill' of Image is set twice
Gui/Broken.ui:9: 'Gui/Art/nowhere' isn't an element or resource (Sprite)
Gui/Broken.ui:9: 'red' isn't a colour (#RRGGBB or #RRGGBBAA)
Gui/Broken.ui:11: needs a name of its own: what refers to it finds the 'twin' before it
Gui/Broken.ui:17: there are several 'mark'; say what they stand in
Gui/Pieces/Bad.ui:2: no component or piece 'Imagee'; did you mean Image? (used in Gui/Broken.ui:8)
Gui/Pieces/Basic.ui:8: there is a piece 'Panel' in Gui/Pieces/Bad.ui already
)");
}

TEST(UiFile, TextsMayNotLieOverEachOtherUnlessAWindowIsBetween) {
  TestScene scene;
  SceneObject& canvas = scene.Add<Canvas>().Object();
  TestScene::Put("Gui/Three.ui", R"(Three fill
  below 400x100 Text "WWWW" fontSize=40
  window 500x200 Image color=#203040FF Shadow offset=0,-10 color=#00000070
  above 400x100 Text "WWWW" fontSize=44
)");
  SceneObject& three = SceneObject::Copy(*Resources::Load<SceneObject>("Gui/Three"), {.parent = canvas});
  scene.Frames(2);
  EXPECT_EQ(FindOverlaps().size(), 0u);
  three.FindChild("window")->SetActive(false);
  scene.Frames(2);
  ASSERT_EQ(FindOverlaps().size(), 1u);
  EXPECT_EQ(FindOverlaps()[0].above->Object().name + " over " + FindOverlaps()[0].below->Object().name,
            "above over below");
}

}  // namespace
}  // namespace engine
