#pragma once
#include <gtest/gtest.h>

#include <sstream>

#include "engine/core/Files.h"
#include "engine/ui/Hand.h"
#include "game/gui/GuiController.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/people/LobbyPlayerController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "tests/TestClient.h"
#include "tests/TestGame.h"

namespace game {

// The whole game, arrived in the lobby, with the real content and a server that writes down what it is told.
struct LobbyTest : testing::Test {
  explicit LobbyTest(std::string account = "player")
      : server(std::make_shared<TestServer>(
            backend::MetaSettings{.content = "build/content", .data = data.Path(), .account = std::move(account)})) {
    game.StartWithServers(server);
    EXPECT_TRUE(scene.RunUntil([] { return Scenes::Find<LobbyScreen>() && Scenes::Find<LobbyPlayerController>(); }));
    scene.Run(1);
    EXPECT_EQ(scene.Log(), "");
    Heard();
  }

  // What is open in front of the lobby.
  std::string Seen() {
    std::string seen;
    for (const Ref<GuiController>& view : Gui().GetAll<GuiController>()) {
      if (IsDialog(view->DisplayMode())) seen += NameOf(*view) + " ";
    }
    return seen;
  }
  // Presses, and lets a second pass.
  void Tap(std::string_view path) {
    EXPECT_EQ(TapOn(path), "");
    scene.Run(1);
  }
  // What the server was told since the last call, without the client's regular reports.
  std::string Heard() {
    std::istringstream lines(std::exchange(server->heard, {}));
    std::string heard;
    for (std::string line; std::getline(lines, line);) {
      if (!line.starts_with(R"(["photon_status")")) heard += line + "\n";
    }
    return heard;
  }

  const TemporaryFolder data;
  TestGame game;
  TestScene& scene = game.scene;
  std::shared_ptr<TestServer> server;
};

}  // namespace game
