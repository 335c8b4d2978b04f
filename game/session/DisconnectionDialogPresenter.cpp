#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/Presenters.h"
#include "game/meta/server/ErrorData.h"
#include "game/meta/server/ServerError.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

// Tells the player why a connection was lost, then reconnects; or that a room can't be entered, then opens the lobby.
class DisconnectionDialogPresenter final : public Tracked, public IDisconnectionDialogPresenter {
 public:
  DisconnectionDialogPresenter() {
    ControllersManager::Instance().GetControllerOrWait<IConnectionController>(
        {this, &DisconnectionDialogPresenter::Listen});
  }

 private:
  void Listen(Ref<IConnectionController> connection) {
    m_connection = connection;
    connection->OnDisconnected += {this, &DisconnectionDialogPresenter::OnDisconnected};
    connection->OnEnterRoomFailed += {this, &DisconnectionDialogPresenter::OnJoinRoomFailed};
  }

  void OnDisconnected(DisconnectCause cause, const CS_ServerError* metaError, bool showError) {
    if (!showError) return m_connection->TryReconnectToMeta();
    std::string reason(ToName(cause));
    if (metaError) reason += "\nMeta error code: " + metaError->Code;
    Show(Locale::TryGet("connection_lost", reason), [connection = m_connection] { connection->TryReconnectToMeta(); });
  }

  void OnJoinRoomFailed() { Show(Locale::TryGet("room_not_joined"), ReturnToLobby); }

  static void Show(std::string text, std::function<void()> goOn) {
    Broadcaster::Raise(ErrorData{.Title = std::move(text), .Handler = std::move(goOn)});
  }

  Ref<IConnectionController> m_connection;
};

}  // namespace

void DisconnectionDialogPresenterInit(IIoC& services) {
  services.Register<IDisconnectionDialogPresenter, DisconnectionDialogPresenter>();
}

}  // namespace game
