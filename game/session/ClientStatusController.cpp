#include <algorithm>
#include <cstdint>

#include "engine/core/Engine.h"
#include "engine/core/PlainText.h"
#include "engine/net/Room.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/meta/server/Request.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/server/ServerTools.h"
#include "game/session/ConnectionController.h"
#include "game/session/IClientStatusController.h"

namespace game {
namespace {

constexpr double SendInterval = 5, Patience = 15;  // seconds
constexpr int UnknownPing = 2000;

// Where the client is, as the meta server wants to hear it.
struct ClientStatus {
  std::int64_t t = 0;  // ms since 1970
  int p = UnknownPing;
  std::string sn = "empty";  // id of the room
  std::string rt = "none";   // its RoomType
  std::string gmt = "none";  // its GameModeType
};

std::string LowerName(auto value) { return ToLower(EnumName(value)); }

class ClientStatusController final : public Tracked, public IClientStatusController {
 public:
  void Init() override {
    if (std::exchange(m_isInitialized, true)) return;
    UpdateManager::Instance().FixedUpdateEvt += {this, &ClientStatusController::OnStep};
    ControllersManager::Instance().GetControllerOrWait<ConnectionController>(
        {this, [this](Ref<ConnectionController> found) { m_connection = found; }});
    Broadcaster::On<PlayerInitedByServer>() += {this, &ClientStatusController::OnPlayerInited};
    Broadcaster::On<ServerStatusOk>() += {this, &ClientStatusController::OnStatusOk};
  }

  std::string GetCurrentStatus() const override {
    ClientStatus status{.t = ServerTools::UnixTimeSpanMilliseconds()};
    const Room& room = Room::Current();
    if (m_connection && room.Now() == Room::State::Inside) {
      status.p = room.Ping();
      status.sn = m_connection->CurrentRoomID();
      status.rt = LowerName(m_connection->CurrentRoomType());
      status.gmt = LowerName(m_connection->RoomGameMode());
    }
    return WriteJson(status);
  }

  void SetServerMaintenance(double untilUnixSeconds) override {
    if (m_connection) m_connection->SetServerMaintenance(untilUnixSeconds);
  }
  void Disconnect(DisconnectCause cause) override {
    if (m_connection) m_connection->OnRoomServiceLost(cause);
  }

 private:
  void OnPlayerInited() {
    if (std::exchange(m_isPlayerInited, true)) return;
    m_deadline = Clock::RealNow() + Patience;
  }
  void OnStatusOk() { m_deadline = Clock::RealNow() + Patience; }

  void OnStep() {
    const double now = Clock::RealNow();
    if (!m_isPlayerInited || now < m_nextSend) return;
    // If this step is late, the game stood still and asked the server nothing. So the wait for an answer begins anew.
    if (now > m_nextSend + SendInterval) m_deadline = now + Patience;
    if (now > m_deadline && !std::exchange(m_isSilenceReported, true)) {
      Broadcaster::Raise(MetaServerDisconnect{DisconnectCause::ServerStatusReseiveError});
    }
    m_nextSend = now + SendInterval;
    ClientServerController::Request().Command(ClientServerCommands::photon_status, GetCurrentStatus());
  }

  Ref<ConnectionController> m_connection;
  bool m_isInitialized = false, m_isPlayerInited = false, m_isSilenceReported = false;
  double m_deadline = 0;  // real time until which the server must answer
  double m_nextSend = 0;  // real time of the next status
};

}  // namespace

void ClientStatusControllerInit(IIoC& services) {
  services.Register<IClientStatusController, ClientStatusController>();
  services.getClass<IClientStatusController>();
}

}  // namespace game
