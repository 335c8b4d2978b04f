#pragma once
#include <algorithm>
#include <array>
#include <chrono>
#include <memory>
#include <string>
#include <thread>

#include "backend/meta/MetaServer.h"
#include "engine/core/Device.h"
#include "engine/net/Link.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/tools/Format.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/ServerManager.h"
#include "game/session/IClientStatusController.h"

namespace game {

// For tests: the local meta server, which writes down what it is told.
class TestServer final : public Server {
 public:
  explicit TestServer(const std::filesystem::path& data, std::string content = "backend/testing/content")
      : TestServer(backend::MetaSettings{.content = std::move(content), .data = data, .countdown = 0}) {}
  explicit TestServer(const backend::MetaSettings& settings) {
    rules = std::make_shared<backend::MetaServer>(settings);
    rules->send = [this](int peer, Packet packet) { send(peer, std::move(packet)); };
    rules->drop = [this](int peer) { drop(peer); };
  }
  void Opened(int peer) override { rules->Opened(peer); }
  void Received(int peer, const Packet& packet) override {
    if (isDeaf) return;
    if (packet.bytes == "41") heard += "goodbye\n";
    if (packet.bytes.starts_with("42")) heard += packet.bytes.substr(2) + "\n";
    rules->Received(peer, packet);
  }
  void Closed(int peer) override { rules->Closed(peer); }
  Answer Get(std::string_view target) override { return isDeaf ? Answer{} : rules->Get(target); }
  void Step(double now, double utc) override { rules->Step(now, utc); }

  std::shared_ptr<backend::MetaServer> rules;
  std::string heard;    // commands, one a line
  bool isDeaf = false;  // answers nothing, but stays connected
};

// For tests: a client that goes all the way from the start of the game to its profile, with a server of the test's own.
class TestClient {
 public:
  // Without a content folder there are no screens.
  explicit TestClient(std::shared_ptr<Server> meta, const std::filesystem::path& content = {}) : scene("[]", content) {
    ControllersManager::Init();
    TheGame::SetServices(Services);
    Servers::Set("meta", std::move(meta));
    Device::Current().id = "phone";
    Manager = scene.Add<ServerManager>();
  }

  // Runs frames until `holds` is true. `isRealTime`: it depends on somebody outside this process.
  bool Until(const std::function<bool()>& holds, bool isRealTime = false) {
    for (int frame = 0; frame < (isRealTime ? 6000 : 1200) && !holds(); ++frame) {
      scene.Frames();
      if (isRealTime) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return holds();
  }
  bool SignIn(bool isRealTime = false) {
    return Until([] { return !Profile().Id().empty(); }, isRealTime);
  }

  // What the client told the status controller.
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
