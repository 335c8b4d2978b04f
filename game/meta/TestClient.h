#pragma once
#include <algorithm>
#include <array>
#include <chrono>
#include <memory>
#include <string>
#include <thread>

#include "engine/core/Device.h"
#include "engine/net/Link.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/Broadcaster.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/Format.h"
#include "game/foundation/TheGame.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/ServerManager.h"
#include "game/session/IClientStatusController.h"
#include "game/startup/ServiceTables.h"

namespace game {

// For tests: a client that goes all the way from the start of the game to its profile, with a server of the test's own.
class TestClient {
 public:
  explicit TestClient(std::shared_ptr<Server> meta) {
    ControllersManager::Init();
    Broadcaster::Init();
    TheGame::SetServices(Services);
    Servers::Set("meta", std::move(meta));
    Device::Current().id = "phone";
    Manager = scene.Add<ServerManager>();
  }

  // Frames until it holds; slowly when somebody outside has to answer.
  bool Until(const std::function<bool()>& holds, bool isRealTime = false) {
    for (int frame = 0; frame < 1200 && !holds(); ++frame) {
      scene.Frames();
      if (isRealTime) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return holds();
  }
  // The n-th profile, counted from the start, is there.
  IGameModel& Model() { return *TheGame::ioc().getClass<IGameModel>(); }
  PlayerState& Player() { return Model().Player(); }

  // What it told the status controller.
  inline static std::string status;

 private:
  struct StatusController final : Tracked, IClientStatusController {
    void Init() override { status.clear(); }
    std::string GetCurrentStatus() const override { return "{}"; }
    void SetServerMaintenance(double until) override { status += "maintenance " + ToText(until) + "\n"; }
    void Disconnect(DisconnectCause cause) override { status += "lost " + ToText(cause) + "\n"; }
  };
  inline static const auto Services = [] {
    std::array<IServiceInitializer, std::size(ServiceInitializers)> services;
    std::ranges::copy(ServiceInitializers, services.begin());
    services[0] = [](IIoC& ioc) { ioc.Register<IClientStatusController, StatusController>(); };
    return services;
  }();
  struct Files {
    Files() {
      TestScene::Put("Config/config.json", R"({"photonRoom": "1", "serverStatusUrl": "server://meta/status/{0}/{1}",
          "cdnUrl": "server://meta", "localePath": "server://meta/locales", "manifestPath": "none.json", "networkLoaderType":
          "Cinderholt.Network.WebRequestBridge.HttpClientBackend.WebRequestFactory"})");
      TestScene::Put("Locales/languagesAll.json", R"([{"name": "English", "shortcut": "en"}])");
      TestScene::Put("Locales/en.json", "{}");
    }
  } m_files;

 public:
  TestScene scene;
  Ref<ServerManager> Manager;
};

}  // namespace game
