#pragma once
#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "backend/meta/MetaServer.h"
#include "backend/rooms/RoomServer.h"
#include "engine/core/Device.h"
#include "engine/core/Files.h"
#include "engine/net/Room.h"
#include "engine/testing/TestPeer.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/ServiceTables.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/session/IConnectionController.h"
#include "game/session/match/IMatchController.h"
#include "game/startup/StartupHooks.h"
#include "tests/OtherContent.h"
#include "tests/TestPlayer.h"
#include "tests/watch/Watcher.h"

namespace game {

// For tests: the whole game with its real content, from the first scene on. "BattleScene_Test" is a battle in which
// players only stand.
class TestGame {
 public:
  TestGame() : scene("[]", "build/content") {
    TestScene::Put("Scenes/BattleScene_Test.scene", R"([{"components": {"TestArena": {}, "GameManager": {}}}])");
    TestScene::Put("TestPlayer.prefab", R"({"components": {"TestPlayer": {}, "PhotonTransformViewCustom": {},
                                            "NetObject": {"observed": ["PhotonTransformViewCustom"]}}})");
    for (const StartupHook hook : BeforeFirstScene) hook();
    TheGame::SetServices(ServiceInitializers);
    watcher.Noticed += [](const std::string& fault) { ADD_FAILURE() << fault; };
    Device::Current().id = "phone";
    TestPeer::version = PhotonRoom();
  }
  // Starts with both servers in this process, with the real content and a fresh folder unless the settings name others.
  void StartWithServers(backend::MetaSettings settings = {}) {
    if (settings.content.empty()) settings.content = "build/content";
    if (settings.data.empty()) settings.data = m_data.Path();
    StartWithServers(std::make_shared<backend::MetaServer>(std::move(settings)));
  }
  void StartWithServers(std::shared_ptr<Server> meta) {
    Servers::Set("meta", std::move(meta));
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
    Start();
  }
  // Starts with the servers that the test has given to Servers::Set.
  void Start() {
    Scenes::Load("bootstrap");
    scene.Frames();
    for (const StartupHook hook : AfterFirstScene) hook();
  }

  IConnectionController& Connection() { return *FindController<IConnectionController>(); }

  bool IsIn(game::RoomType type) {
    const std::string_view wanted = type == game::RoomType::Lobby ? "LobbyScene_Network_Scene" : "BattleScene_Test";
    return Room::Current().Now() == Room::State::Inside && Connection().CurrentRoomType() == type &&
           Scenes::Active().name == wanted;
  }

 private:
  const TemporaryFolder m_data;

 public:
  TestScene scene;
  Watcher watcher;
};

}  // namespace game
