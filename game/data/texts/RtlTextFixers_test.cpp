#include "game/data/texts/RtlTextFixers.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"
#include "engine/ui/Widgets.h"

namespace game {
namespace {

// "مرحبا" as it is drawn from left to right, each letter in the form that its neighbours ask for.
constexpr std::string_view Hello = "مرحبا", DrawnHello = "ﺎﺒﺣﺮﻣ";
// "قتل": killed
constexpr std::string_view Killed = "قتل", DrawnKilled = "ﻞﺘﻗ";

TEST(RtlTextFixers, NamesAndNumbersKeepTheirDirection) {
  const std::pair<std::string, std::string> cases[] = {
      {"Ann 15%", "Ann 15%"},
      {Format("{0}", Hello), Format("{0}", DrawnHello)},
      {Format("{0} 125 {1}", Hello, Killed), Format("{1} 125 {0}", DrawnHello, DrawnKilled)},
      {Format("Ann Lee {0} Bob_7", Killed), Format("Bob_7 {0} Ann Lee", DrawnKilled)},
      {Format("12 {0} 123", Killed), Format("123 {0} 12", DrawnKilled)},
      {Format("{0} <color=#FF0000>{1}</color> 3", Hello, Killed),
       Format("3 <color=#FF0000>{1}</color> {0}", DrawnHello, DrawnKilled)},
      {Format("{0} <color=red>Ann</color> <size=9>{0}</size>", Hello),
       Format("<size=9>{0}</size> <color=red>Ann</color> {0}", DrawnHello)},
      {Format("{0}\nAnn {0}", Killed), Format("{0}\n{0} Ann", DrawnKilled)},
  };
  for (const auto& [logical, drawn] : cases) EXPECT_EQ(RegExpArabicFixer().Fix(logical), drawn) << logical;
}

TEST(RtlTextFixers, TagsWithoutEndAreText) {
  for (const char* text : {"<color=red>", "</color>Ann<color>", "<size", "<", "<color=<color=x>Ann"})
    EXPECT_EQ(RegExpArabicFixer().Fix(text), text);
}

TEST(RtlTextFixers, RightToLeftLanguagesAreFixedAsTheyAreShown) {
  TestScene scene;
  Locale::SetSupported({{.Name = "Arabic", .Shortcut = "ar", .RTL = true}});
  ASSERT_TRUE(Locale::SetCurrent("ar", ""));
  Locale::SetRtlFixer(std::make_unique<RegExpArabicFixer>());
  Locale::AddStrings({{"kill", Format("{0} {1} {2}", "{0}", Killed, "{1}")}, {"hello", Format("12 {0}", Hello)}});
  EXPECT_EQ(Locale::TryGet("kill", "Ann", "Bob"), Format("Bob {0} Ann", DrawnKilled));
  EXPECT_EQ(Locale::TryGet("kill", "Ann", Locale::TryGet("hello")), Format("{0} 12 {1} Ann", DrawnHello, DrawnKilled));
}

TEST(RtlTextFixers, WhatIsTypedIsShownFixedAndEditedAsTyped) {
  TestScene scene;
  SceneObject& object = SceneObject::Create("Field");
  InputField& field = object.Add<InputField>();
  object.Add("RtlInputFixer");
  for (const auto& [typed, drawn] : {std::pair(Hello, DrawnHello), {Killed, DrawnKilled}}) {
    field.Focus(true);
    scene.Frames();
    field.text = typed;
    field.ended.Raise(field.text);
    field.Focus(false);
    scene.Frames();
    EXPECT_EQ(field.text, drawn);
    field.Focus(true);
    scene.Frames();
    EXPECT_EQ(field.text, typed);
  }
}

}  // namespace
}  // namespace game
