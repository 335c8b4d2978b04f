#include "engine/input/Input.h"
#include "engine/net/Room.h"
#include "engine/render/Camera.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/IconContainers.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/lobby/preview/InventoryPlayerViewNavigator.h"
#include "game/screens/TestLobby.h"

namespace game {
namespace {

struct ProfileOfPlayer : LobbyTest {
  static std::string TextOf(std::string_view name) { return Scenes::FindNamed(name)->Find<Text>()->text; }
  void Open() { Tap("buttonAvatar"); }
};

TEST_F(ProfileOfPlayer, NameAndPictureAreSeenInTheLobbyAtOnce) {
  Open();
  Tap("page/_nameInputField");
  Scenes::Find<InputField>()->text = "";
  Input::Current().Type("Kim");
  scene.Frames();
  Scenes::Find<InputField>()->Focus(false);
  scene.Frames(2);
  EXPECT_EQ(Heard(), "[\"player_set_name\",{\"s\":\"Kim\"}]\n");
  EXPECT_EQ(Room::Current().Me().name, "Kim") << "for others, too";
  Scenes::Find<InputField>()->text = " ";
  Scenes::Find<InputField>()->ended.Raise(" ");
  EXPECT_EQ(Scenes::Find<InputField>()->text, "Kim") << "nobody is without a name";
  Scenes::Find<InputField>()->Focus(true);
  Input::Current().Type(" the one with a long name");
  scene.Frames();
  Scenes::Find<InputField>()->Focus(false);
  scene.Frames(2);
  EXPECT_EQ(Heard(), "[\"player_set_name\",{\"s\":\"Kim the one with\"}]\n") << "a name has 16 letters at most";
  const auto choose = [this](std::size_t picture) {
    engine::Tap(*Scenes::FindNamed("avatars")->FindChild("children")->Children().at(picture));
    scene.Run(0.5);
  };
  Tap("page/avatar");
  EXPECT_EQ(Scenes::FindNamed("avatars")->FindAllInChildren<engine::Button>().size(), 7u) << "those that one owns";
  choose(3);
  Gui().GetStackLast(DisplayMode::DialogAddFront)->OnAndroidBackButton();
  EXPECT_EQ(Seen(), "ProfileScreen ") << "first the pictures are put away";
  scene.Run(1);
  Tap("page/avatar");
  Tap("ok");
  EXPECT_EQ(Heard(), "[\"player_set_avatar\",{\"i\":0}]\n") << "what one didn't take is forgotten";
  Tap("page/avatar");
  choose(2);
  Tap("ok");
  EXPECT_EQ(Heard(), "[\"player_set_avatar\",{\"i\":1}]\n");
  EXPECT_EQ(Scenes::FindNamed("_avatarImage")->Find<Image>()->sprite,
            Resources::Load<AvatarContainer>("Data/AvatarContainer")->At(1));
  Tap("_backButton");
  EXPECT_EQ(TextOf("nickNameText"), "Kim the one with");
}

TEST_F(ProfileOfPlayer, TheWheelBringsOneNearer) {
  Open();
  const SceneObject& figure = *FindController<InventoryPlayerView>()->Object().FindChild("Character");
  const auto away = [&] { return glm::distance(Camera::Main()->Object().Position(), figure.Position()); };
  const Vec2 middle = MiddleOf(*Scenes::FindNamed("viewNavigator"));
  Input::Current().MoveMouse(middle);
  const float before = away();
  Input::Current().Scroll({0, 5});
  scene.Run(1);
  const float near = away();
  EXPECT_LT(near, before - 0.1f);
  for (int step = 0; step <= 10; ++step, scene.Frames()) {
    for (const int side : {1, 2}) {
      const Vec2 finger = middle + Vec2(side == 1 ? -1 : 1, 0) * float(50 + 5 * step);
      step == 0 ? Input::Current().Land(side, finger) : Input::Current().Move(side, finger);
    }
  }
  for (const int side : {1, 2}) Input::Current().Lift(side);
  scene.Run(1);
  EXPECT_LT(away(), near - 0.1f) << "and so do two fingers that part";
  Tap("_backButton");
  Open();
  EXPECT_NEAR(away(), before, 0.01f) << "the next time one is seen as at first";
}

TEST_F(ProfileOfPlayer, AFingerTurnsOneWhereverOneIsShown) {
  for (const char* way : {"buttonAvatar", "_rightBlockGroup/_battleButton"}) {
    Tap(way);
    const Vec3 right = Camera::Main()->Object().Right();
    const Vec2 middle = MiddleOf(Scenes::Find<InventoryPlayerViewNavigator>()->Object());
    Input::Current().Land(0, middle);
    scene.Frames(2);
    Input::Current().Move(0, middle + Vec2(100, 0));
    scene.Run(0.5);
    Input::Current().Lift(0);
    EXPECT_GT(glm::dot(Camera::Main()->Object().Forward(), right), 0.1f) << "the front goes with it, after " << way;
    Tap("_backButton");
  }
}

TEST_F(ProfileOfPlayer, ANewNameIsGivenInTheLobbyToo) {
  Tap("profile/name");
  Scenes::Find<InputField>()->text = "  ";
  Tap("saveButton");
  EXPECT_EQ(Seen() + Heard(), "ChangeNameDialog ") << "without a name";
  Scenes::Find<InputField>()->text = "Max";
  Tap("saveButton");
  EXPECT_EQ(Seen() + Heard(), "[\"player_set_name\",{\"s\":\"Max\"}]\n");
  EXPECT_EQ(TextOf("nickNameText") + Room::Current().Me().name, "MaxMax") << "for others, too";
  Tap("profile/name");
  Scenes::Find<InputField>()->Focus(true);
  Input::Current().Type(" the one with a long name");
  scene.Frames();
  Tap("saveButton");
  EXPECT_EQ(Heard(), "[\"player_set_name\",{\"s\":\"Max the one with\"}]\n") << "as much as the server keeps";
}

TEST_F(ProfileOfPlayer, CountsWhatOneHasDone) {
  std::string numbers;
  float won = 0;
  const auto shown = [&](const char* rating) {
    Json package = (*ParseJson(*ReadFile("backend/testing/content/meta/accounts.json")))["player"];
    package["r"] = *ParseJson(rating);
    package["pbi"]["bc"] = 5;
    EXPECT_TRUE(Profile().Restore(package.dump()));
    Open();
    const std::string seen = TextOf("winsPercent") + " " + TextOf("defeatPercent") + " " + TextOf("powerText") + " " +
                             TextOf("totalVictoriesText");
    won = Scenes::FindNamed("winPersentBar")->Find<Image>()->FillAmount();
    numbers.clear();
    for (const char* number : {"killsText", "assistsText", "deathsText", "killMedalsText", "assistMedalsText",
                               "deathMedalsText", "totalMedalsText", "totalMatches"})
      numbers += TextOf(number) + " ";
    Tap("_backButton");
    return seen;
  };
  EXPECT_EQ(shown(R"({})"), "0% 0% N/A Victories: 0");
  EXPECT_EQ(shown(R"({"win": 3, "defeat": 1, "total_kill": 10, "total_assists": 6, "total_death": 4, "top_kill": 7,
                      "top_assists": 8, "min_death": 9})"),
            "75% 25% 2.50 Victories: 3");
  EXPECT_EQ(won, 0.75f);
  EXPECT_EQ(numbers, "10 6 4 7 8 9 24 5 ");
}

}  // namespace
}  // namespace game
