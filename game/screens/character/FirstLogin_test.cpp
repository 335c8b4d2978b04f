// The first start of a new player, and the one after it.
#include "engine/input/Input.h"
#include "engine/ui/Widgets.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/screens/TestLobby.h"
#include "game/screens/character/EditorScreenItem.h"

namespace game {
namespace {

struct FirstLogin : testing::Test {
  // The program, started with what it has kept so far.
  struct Program {
    explicit Program(const std::filesystem::path& data)
        : server(std::make_shared<TestServer>(
              backend::MetaSettings{.content = "build/content", .data = data, .account = "new"})) {
      game.StartWithServers(server);
      EXPECT_TRUE(game.scene.RunUntil([this] { return !Screen().empty(); }));
      game.scene.Run(2);
      EXPECT_EQ(game.scene.Log(), "");
      server->heard.clear();
    }
    std::string Screen() {
      if (!TheGame::ioc().containClass<IGuiManager>()) return "";
      const std::string screen = Gui().LastOpenedGui();
      return screen.ends_with("Screen") && screen != "ScreenMessage" ? screen : "";
    }
    // Presses what is at `path`, and returns what the client tells the server.
    std::string Tap(std::string_view path) {
      EXPECT_EQ(TapOn(path), "");
      game.scene.Run(0.5);
      return Heard();
    }
    std::string Enter(std::string_view name) {
      Input::Current().Type(name);
      game.scene.Frames();
      Scenes::Find<InputField>()->Focus(false);
      game.scene.Frames(2);
      return Heard();
    }
    std::string Heard() { return std::exchange(server->heard, {}); }

    TestGame game;
    std::shared_ptr<TestServer> server;
  };

  const TemporaryFolder data;
  std::optional<Program> program{std::in_place, data.Path()};
};

TEST_F(FirstLogin, ANameIsGivenByKeysAlone) {
  const auto press = [&](KeyCode key) {
    Input::Current().Press(key, true);
    program->game.scene.Frames(2);
    Input::Current().Press(key, false);
    program->game.scene.Run(0.3f);
  };
  press(KeyCode::Tab);
  press(KeyCode::Enter);
  Input::Current().Type("Ash the one with a long name");
  press(KeyCode::Enter);
  EXPECT_EQ(program->Heard(), "[\"player_set_name\",{\"s\":\"Ash the one with\"}]\n") << "as much as others see";
  EXPECT_FALSE(Scenes::Find<InputField>()->IsFocused());
}

// Two thumbs can do two things within one frame, and so can somebody whose game hangs.
TEST_F(FirstLogin, WhatIsDoneWithinOneFrameCounts) {
  program->Tap("page/nameInputField");
  Input::Current().Type("Zoe");
  EXPECT_EQ(program->Tap("bodyTypeToggle").find("[\"player_set_name\",{\"s\":\"Zoe\"}]\n"), 0u);
  const Ref<SceneObject> face = Scenes::FindAll<EditorScreenItem>().back()->Object();
  Tap(*Scenes::FindNamed("bodyTypeToggle"));
  Tap(*face);
  program->game.scene.Run(0.5);
  EXPECT_EQ(program->Heard().find("HeadF"), std::string::npos) << "a woman's face for a man";
  EXPECT_EQ(program->game.scene.Log(), "");
}

TEST_F(FirstLogin, OneChoosesLookAndNameOnceAndFights) {
  EXPECT_EQ(program->Screen(), "FirstLoginScreen");
  EXPECT_EQ(program->Tap("page/nameInputField"), "");
  EXPECT_EQ(Scenes::Find<InputField>()->text, "") << "room for one's own";
  EXPECT_EQ(program->Enter("  "), "");
  EXPECT_EQ(Scenes::Find<InputField>()->text, "Rookie");
  program->Tap("page/nameInputField");
  EXPECT_EQ(program->Enter("Zoe"), "[\"player_set_name\",{\"s\":\"Zoe\"}]\n");
  program->Tap("page/nameInputField");
  EXPECT_EQ(Scenes::Find<InputField>()->text, "Zoe") << "one's own stays";
  Scenes::Find<InputField>()->text.clear();
  program->Enter(" ");
  EXPECT_EQ(Scenes::Find<InputField>()->text, "Zoe") << "also if one writes none instead";
  EXPECT_EQ(program->Tap("bodyTypeToggle"),
            "[\"player_set_avatar\",{\"i\":8}]\n"
            "[\"player_set_skin\",{\"shm\":\"HelmetF1\",\"sh\":\"HeadF1\",\"sb\":\"BodyF1\",\"st\":1}]\n");

  const auto lastFace = [] { return Scenes::FindAll<EditorScreenItem>().back(); };
  Tap(lastFace()->Object());
  program->game.scene.Run(0.5);
  EXPECT_TRUE(lastFace()->IsCurrentlyInUse()) << "the server has it too";
  const int picture = Profile().AvatarIndex();

  program.reset();
  program.emplace(data.Path());
  EXPECT_EQ(program->Screen(), "FirstLoginScreen") << "it was closed in the middle";
  EXPECT_TRUE(lastFace()->IsCurrentlyInUse());
  EXPECT_EQ(Profile().AvatarIndex(), picture);
  EXPECT_EQ(Scenes::Find<InputField>()->text, "Zoe");
  EXPECT_FALSE(Scenes::Find<Toggle>()->IsOn());
  EXPECT_EQ(program->Tap("applyButton"), "[\"tutor_step\",{\"i\":1}]\n[\"battle_trystart\",{\"i\":1}]\n");
  EXPECT_EQ(program->Tap("applyButton"), "") << "the battle is on its way";
  program->Tap("pendingStopButton");
  const std::string asked = program->Tap("applyButton");
  EXPECT_NE(asked.find("battle_trystart"), asked.npos) << "who has stopped may look for one again";
  EXPECT_EQ(asked.find("tutor_step"), asked.npos);

  program.reset();
  program.emplace(data.Path());
  EXPECT_EQ(program->Screen(), "LobbyScreen");
}

TEST_F(FirstLogin, WhoLeavesTheFirstRewardIsToldOfTheLevelInTheLobby) {
  program->Tap("applyButton");
  program->Tap("pendingStopButton");
  Json profile = (*ParseJson(*ReadFile("build/content/meta/accounts.json")))["new"];
  profile["id"] = Profile().Id();
  profile["di"]["level"] = 2;
  ASSERT_TRUE(Profile().Restore(profile.dump()));
  program->game.Connection().StartJoinLobbyRoom();
  EXPECT_TRUE(program->game.scene.RunUntil([&] { return program->Screen() == "LevelUpScreen"; }, 20))
      << program->Screen();
}

}  // namespace
}  // namespace game
