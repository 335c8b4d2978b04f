#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/Presenters.h"
#include "game/gui/dialogs/SimpleDialog.h"
#include "game/meta/server/ErrorData.h"
#include "game/services/StatisticSystem.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

// Shows one error at a time. Others that come meanwhile aren't shown, but once it is answered their way on is taken too:
// one of them may be the lost connection.
class ErrorListener final : public Tracked, public IErrorListener {
 public:
  explicit ErrorListener(Ref<IGuiManager> guiManager) : m_guiManager(guiManager) {}

  void init() override {
    TheGame::ioc().getClass<IDisconnectionDialogPresenter>();  // it listens from now on
    Broadcaster::On<ErrorData>() -= {this, &ErrorListener::ShowMessage};
    Broadcaster::On<ErrorData>() += {this, &ErrorListener::ShowMessage};
  }

 private:
  void ShowMessage(const ErrorData& error) {
    if (!m_guiManager) return;
    m_waysOn.push_back(error.Handler);
    if (m_shown) return;
    m_shown = m_guiManager->Show<SimpleDialog>(DisplayMode::DialogAddFront);
    if (!m_shown) return;
    m_shown->IsOfSystem = true;
    const auto goOn = [this, dialog = m_shown] { GoOn(dialog); };
    const DialogTexts texts{.title = "error_title", .text = error.Title, .okText = "error_ok_button"};
    if (error.Seconds < 1) {
      m_shown->InitOkDialog(texts);
    } else {
      m_shown->InitOkDialogWithTimer(texts, static_cast<float>(error.Seconds), goOn);
    }
    m_shown->OnCloseCallback += {this, goOn};
    m_shown->OnClosed += {this, goOn};  // somebody else may close it, as all dialogs are before a new scene
    Report(error);
  }

  // Takes the way on once for each dialog: a countdown takes it at zero, and the player may close the dialog later.
  void GoOn(Ref<SimpleDialog> dialog) {
    if (m_shown != dialog) return;
    m_shown = nullptr;
    for (const auto& wayOn : std::exchange(m_waysOn, {})) wayOn ? wayOn() : Reconnect();
  }

  static void Reconnect() {
    const auto connection = FindController<IConnectionController>();
    if (connection) connection->TryReconnectToMeta();
  }

  static void Report(const ErrorData& error) {
    if (!StatisticSystem::Inited()) return;
    auto event = StatisticSystem::CreateEvent<ErrorEvent>();
    if (!event) return;
    event->ErrorMessage = error.Title;
    StatisticSystem::SendEvent(*event);
  }

  Ref<IGuiManager> m_guiManager;
  Ref<SimpleDialog> m_shown;
  std::vector<std::function<void()>> m_waysOn;  // an empty one connects again
};

}  // namespace

void IErrorListenerInitializer(IIoC& services) {
  services.Register<IErrorListener, ErrorListener, IGuiManager>();
  DisconnectionDialogPresenterInit(services);
}

}  // namespace game
